/**
 * Simple pictures. The columns are the key, the picture to draw, a smaller one for its corner, and the displayed size.
 */
export const THINGS = `
alert warning 64
information telling 64
info telling 64
info_brown telling-wood 64
fsticky pushpin 24
flock locked 24
icon_farm farm
icon_faces grinning-face
pin round-pushpin
pin_left pushpin
pin_right round-pushpin

icon_barnbucks barnbuck
icon_bb barnbuck
icon_bbs barnbuck
icon_covidBB barnbuck microbe
icon_covidCC cropcoin microbe
icon_covidVC credit microbe
icon_creditPromos credit label
icon_credits credit
icon_vc credit
credits_handful credit-handful 64
credits_bag credit-bag 64
credits_chest credit-chest 64
icon_crop_coin cropcoin
icon_fc cropcoin
icon_silver silver
icon_fynDay birthday-cake
icon_elves person-elf
icon_fwb1 member
icon_fwbx member
iconfwb member
iconfwbx member
badge_fwbx member
icon_giftingFeeDiscount wrapped-gift label
icon_mysteryGiftHarvest full-basket asking
icon_offline away
icon_online here
online friends here
icon_requestItems crate asking
icon_requiredItems clipboard
icon_vipHeirloomHarvest full-basket crown
icon_writemail letter pencil
iconTP star

crops_40 ear-of-corn
customs_40 artist-palette
items_40 toolbox
livestock_40 cow-face
sales_40 sale
trees_40 apples
exit_50 door go
forums_50 chat
leaders_50 trophy
settings_50 gear
stamp_50 spiral-calendar done
wallet_50 wallet
hammer_auctionable_50 gavel
hammer_nonauctionable_50 gavel no
AuctionClosed50 gavel done
AuctionEndingSoon50 gavel hourglass-not-done
BidIncreased50 gavel up
CashDeposited50 barnbuck done
InsufficientFunds50 barnbuck no
Outbid50 gavel money-with-wings
TimeAdded50 hourglass-not-done plus
TopBidder50 gavel crown
calendar_200 spiral-calendar 64
monthlyMystery_200 surprise asking 64
newsletter_200 newspaper 64
pedia_500 open-book seedling 64
auction_50 gavel
auction_50_winter gavel-winter
tradingPost_80 trade 64
tradingPost_80_winter trade-winter 64
workshop_50 hammer-and-wrench
workshop_50_winter workshop-winter
zedo_50 barn
zedo_50_fall barn-fall
zedo_50_spring barn-spring
zedo_50_summer barn-summer
zedo_50_winter barn-winter
farm_50 farm
farm_50_fall farm-fall
farm_50_spring farm-spring
farm_50_summer farm-summer
farm_50_winter farm-winter
store_50 stall
store_50_fall stall-fall
store_50_spring stall-spring
store_50_summer stall-summer
store_50_winter stall-winter
friends_50 friends
friends_50_fall friends-fall
friends_50_summer friends-summer
team_50 crest
team_50_fall crest-fall
team_50_summer crest-summer
cycle cycle
cycle_winter cycle-ice
cycle_brown cycle-wood
cycle_brown_winter cycle-frost

face_bad frowning-face
face_good grinning-face-with-smiling-eyes
face_okay slightly-smiling-face
lootbox_0 surprise 120
lootbox_1 wrapped-gift 120
lootbox_2 wrapped-gift crown 120
wandLevel1 magic-wand
wandLevel2 magic-wand star
wandLevel3 magic-wand glowing-star
FWB_BabyMechPig pig-face gear
FWB_extrafriendplanting seedling plus
FWB_group friends red-heart
FWB_LandUnlock field unlocked

blingBox shelf
blueAndRed boxing-glove
Build hammer-and-wrench
Feed hay
Input full-basket plus
Water droplet
Rare credit star
chat_icon chat
check tick
green_checkmark tick
leaderboardCheck tick
onPond duck 64
onPond_winter penguin 64
cherry cherry-blossom 24
cowExclamation cow-face calling 120
cowLove cow-love 120
cowWarning cow-worried 120
cow_help cow-talking asking 120
grumpyCow cow-grumpy 120
tutorial_cow cow-talking 120
elves person-elf
email_icon letter
email_icon_new letter calling
gotMail letter done 120
expandZedo barn plus
styleZedo barn artist-palette
fbHelper friends red-heart
fertilizer seeds plus
frenzy high-voltage
friend_plot seedling red-heart
friends_icon friends
gift_unknown wrapped-gift asking 100
globe_icon globe-with-meridians
globe_icon_brown globe-showing-europe-africa
goToFarm farm go
hand backhand-index-pointing-up
hof classical-building star
unknowItem asking 100
leaderIcon trophy
megaphone megaphone
megaphoneBrown loudspeaker
dovSpin silo
dovSpinNow silo calling
merch t-shirt
oxPlow ox 100
paypal credit-card
plot_rent1 rental
plotRent1 rental
snow snowflake 32
star star
swapIcon swap
swapIconSmall swap 24
teamfinder_icon crest magnifying-glass-tilted-left
thumbsDown thumbs-down
thumbsUp thumbs-up
treehouseResting deciduous-tree zzz 100
viewHeart eye red-heart
VS_stars crossed-swords
write pencil
MH_logo mewheist-face
MH_promo mewheist-face wrapped-gift
FYNTailrally mewheist-face chequered-flag

fish_crown crown
fish_medal0 1st-place-medal
fish_medal1 2nd-place-medal
fish_medal2 3rd-place-medal
fish_none no-catch

mewheist_fynLogo sunflower
mewheist_MewheistLogo mewheist-face
mewheist_nalasheet cat
mewheist_playButton play-button
mewheist_purrfessor mewheist-face graduation-cap
mewheist_sheetbox surprise

derby_fish_big shark 64
derby_fish_medium tropical-fish 64
derby_fish_small fish 64
derby_fish_random fish asking 64
derby_tier1Icon derby-ticket1 112
derby_tier2Icon derby-ticket2 112
derby_tier3Icon derby-ticket3 112
derby_crown crown
derby_menu_icon bobber fish
derby_finalStanding_bronze 3rd-place-medal 64
derby_finalStanding_silver 2nd-place-medal 64
derby_finalStanding_gold 1st-place-medal 64
derby_finalStanding_medals sports-medal 64
derby_finalStanding_medal_heavycatch sports-medal shark
derby_finalStanding_medal_heavycatchribbon reminder-ribbon shark
derby_finalStanding_medal_pirate sports-medal skull-and-crossbones
derby_finalStanding_medal_pirateribbon reminder-ribbon skull-and-crossbones
derby_finalStanding_medal_totalweight sports-medal balance-scale
derby_finalStanding_medal_totalweightribbon reminder-ribbon balance-scale

dialog_badge rosette
`;

/**
 * The buttons for a plot. The columns are the key, the background colour, the picture to draw, and a smaller one for
 * its corner.
 */
export const ACTIONS = `
activatefarmhand leaf farmer
build wood hammer
changefarmhand leaf farmer cycle
changeplot wood field
clearplot berry broom
crowbar wood axe
detox leaf teacup-without-handle
donate plum open-hands
endcontest berry chequered-flag
facebook sky thumbs-up
feed leaf hay
fertilize wood seeds
gift plum giving
harvest sun full-basket
help sky raised-hand
inject berry syringe
input wood crate plus
killbug berry bug-spray
loot sun money-bag
melt sky fire
protect sky shield
rub plum heart-with-ribbon
speedup sun alarm-clock
spy plum magnifying-glass-tilted-left
startcontest sun rooster
stats sky bar-chart
stimulate plum musical-notes
swap sky swap-arrows
test sky test-tube
trade wood trade
trickTreat plum jack-o-lantern
unwrap plum unwrapped
upgrade leaf up
usemunchies sun popcorn
vanity plum top-hat
wand plum magic-wand
water sky can
zedo sky barn
zedo_fall sky barn-fall
zedo_spring sky barn-spring
zedo_summer sky barn-summer
zedo_winter sky barn-winter
store leaf stall
store_fall leaf stall-fall
store_spring leaf stall-spring
store_summer leaf stall-summer
store_winter leaf stall-winter
setasprofilepicture wood portrait
setasprofilepicture_summer wood portrait-summer
setasprofilepicture_winter wood portrait-winter
`;

/**
 * The needs of a plot, displayed in a small size above it. The columns are the key, the background colour and the
 * picture to draw.
 */
export const NEEDS = `
bugs berry bug
build wood hammer
food leaf hay
ghost plum ghost
harvest sun full-basket
input wood crate
melt sky snowman
off paper zzz
petting plum raised-hand
trade wood swap-arrows
unwrap plum wrapped-gift
water sky droplet
`;

/** The leaderboards. The columns are the key, the picture to draw, and a smaller one for its corner. */
export const BOARDS = `
MostHelpful raising-hands
MostHelpful_Bug bug
MostHelpful_Donor open-hands
MostHelpful_Feed hay
MostHelpful_Water droplet
TopAuction gavel
TopCatch shark
TopContest_Cockerel rooster
TopFisher fishing-pole
TopGifter wrapped-gift
TopHarvest_Animals cow-face
TopHarvest_Overall harvest
TopHarvest_Tree deciduous-tree
TopHarvest_Veggie carrot
TopHeirloom amphora
TopLeech worm
TopLevel ladder
TopSecret detective
TopTeam_Farm harvest crest
TopTeam_Fish fish crest
`;

/** The cards of the fishing derby, and the symbols that appear when one is played. */
export const CARDS = `
Block1 shield
Block2 shield star
Block3 shield glowing-star
Fish1 fish
Fish2 tropical-fish
Fish3 shark
Steal1 hook
Steal2 hook star
Steal3 hook glowing-star
Point1 backhand-index-pointing-down
PirateSharkAttack shark skull-and-crossbones
Revealchoose eye
Revealeveryone eyes
Revealoffender eye skull
Revealtop eye crown
Block shield
Fish fish
LoseCatch dashing-away
Point backhand-index-pointing-down
Reveal eye
Steal hook
`;

/**
 * Themes for a farm. The columns are the key, the picture to draw, and the light, middle and dark colour of the wood.
 */
export const VIP_THEMES = `
antiValentines broken-heart #a994b4 #7a5a8c #4a3358
autumn maple-leaf #dca678 #c9762f #85471a
beach palm-tree #eed7a9 #e5c27a #b08a45
castle castle #bdc1c6 #9aa0a8 #656b73
cherry cherries #e6b3bd #d98a9a #a3495f
chocolate chocolate-bar #a98975 #7b4a2b #4d2a14
christmas1 christmas-tree #cf7f78 #b53a2f #7a2119
christmas2 snowman #8dbd94 #4f9a5b #2e6638
clover four-leaf-clover #a1ca8c #6fae4e #3f7528
easter rabbit-face #dbc5e9 #c7a6dd #8f6aab
halloween1 jack-o-lantern #94899f #5a4a6b #33283f
halloween2 ghost #ebae78 #e0832f #9a5213
icecream soft-ice-cream #f7d0da #f2b6c6 #c97a90
mardiGras performing-arts #b392d1 #8a57b8 #5a3180
peach peach #f8ccb3 #f5b08a #c97a50
peony rosette #eeb4cc #e58bb0 #ac5279
rainbow rainbow #a1d0eb #6fb7e0 #3c84ae
rose rose #dc919f #c9566b #8c2d40
spring tulip #bfe09e #9ccf6a #5f9436
`;
