/** Pictures of one thing: the key, then the thing, then a smaller one for its corner, then the size in which it is shown. */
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
icon_crop_coin cropcoin
icon_fc cropcoin
icon_silver silver
icon_fynDay birthday-cake
icon_elves person-elf
icon_fwb1 friends star
icon_fwbx friends star
iconfwb friends star
iconfwbx friends star
badge_fwbx friends star
icon_giftingFeeDiscount wrapped-gift label
icon_mysteryGiftHarvest wrapped-gift asking
icon_offline away
icon_online here
online friends here
icon_requestItems harvest asking
icon_requiredItems clipboard
icon_vipHeirloomHarvest harvest crown
icon_writemail letter pencil
iconTP star

crops_40 ear-of-corn
customs_40 artist-palette
items_40 toolbox
livestock_40 cow-face
sales_40 sale
trees_40 apples
exit_50 door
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
Outbid50 gavel no
TimeAdded50 hourglass-not-done plus
TopBidder50 gavel crown
calendar_200 spiral-calendar 64
monthlyMystery_200 surprise asking 64
newsletter_200 newspaper 64
pedia_500 open-book seedling 64
auction_50 gavel
auction_50_winter gavel snowflake
tradingPost_80 harvest swap 64
tradingPost_80_winter harvest snowflake 64
workshop_50 hammer-and-wrench
workshop_50_winter hammer-and-wrench snowflake
zedo_50 barn
zedo_50_fall barn maple-leaf
zedo_50_spring barn tulip
zedo_50_summer barn sun
zedo_50_winter barn snowflake
farm_50 farm
farm_50_fall farm maple-leaf
farm_50_spring farm tulip
farm_50_summer farm sun
farm_50_winter farm snowflake
store_50 stall
store_50_fall stall maple-leaf
store_50_spring stall tulip
store_50_summer stall sun
store_50_winter stall snowflake
friends_50 friends
friends_50_fall friends maple-leaf
friends_50_summer friends sun
team_50 crest
team_50_fall crest maple-leaf
team_50_summer crest sun
cycle cycle
cycle_winter cycle snowflake
cycle_brown cycle-wood
cycle_brown_winter cycle-wood snowflake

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
Input harvest plus
Water droplet
Rare credit star
chat_icon chat
check tick
green_checkmark tick
leaderboardCheck tick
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
plot_rent1 field key
plotRent1 field key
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
MH_logo cat-face
MH_promo cat-face wrapped-gift
FYNTailrally cat-face chequered-flag

fish_crown crown
fish_medal0 1st-place-medal
fish_medal1 2nd-place-medal
fish_medal2 3rd-place-medal
fish_none fish

mewheist_fynLogo sunflower
mewheist_MewheistLogo cat-face
mewheist_nalasheet cat
mewheist_playButton play-button
mewheist_purrfessor cat-face graduation-cap
mewheist_sheetbox surprise

derby_fish_big shark 64
derby_fish_medium tropical-fish 64
derby_fish_small fish 64
derby_fish_random fish asking 64
derby_tier1Icon 3rd-place-medal 64
derby_tier2Icon 2nd-place-medal 64
derby_tier3Icon 1st-place-medal 64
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

/** What the buttons of a plot show, on a round wooden ground. */
export const ACTIONS = `
activatefarmhand farmer
zedo barn
build hammer
changefarmhand farmer cycle
changeplot field cycle
clearplot broom
crowbar axe
detox test-tube
donate open-hands
endcontest chequered-flag
facebook thumbs-up
feed hay
fertilize seeds
gift wrapped-gift
harvest harvest
help friends calling
inject syringe
input harvest plus
killbug bug
loot money-bag
melt fire
protect shield
rub raised-hand
setasprofilepicture framed-picture
speedup high-voltage
spy magnifying-glass-tilted-left
startcontest megaphone
stats bar-chart
stimulate musical-notes
store stall
swap swap
test petri-dish
trade balance-scale
trickTreat jack-o-lantern
unwrap wrapped-gift
upgrade up
usemunchies popcorn
vanity mirror
wand magic-wand
water droplet
zedo_fall barn maple-leaf
zedo_spring barn tulip
zedo_summer barn sun
zedo_winter barn snowflake
store_fall stall maple-leaf
store_spring stall tulip
store_summer stall sun
store_winter stall snowflake
setasprofilepicture_summer framed-picture sun
setasprofilepicture_winter framed-picture snowflake
`;

/** What a plot asks for: small, over whatever grows there. */
export const NEEDS = `
bugs bug
build hammer
food hay
ghost ghost
harvest harvest
input crate
melt snowman
off zzz
petting raised-hand
trade balance-scale
unwrap wrapped-gift
water droplet
`;

/** The boards of the best farmers. */
export const BOARDS = `
MostHelpful raising-hands
MostHelpful_Bug bug
MostHelpful_Donor open-hands
MostHelpful_Feed hay
MostHelpful_Water droplet
TopContest_Cockerel rooster
TopGifter wrapped-gift
TopHarvest_Animals cow-face
TopHarvest_Overall harvest
TopHarvest_Tree deciduous-tree
TopHarvest_Veggie carrot
TopLeech worm
`;

/** The cards of the fishing derby, and what a played card shows. */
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
Point1 plus
PirateSharkAttack shark skull-and-crossbones
Revealchoose eye
Revealeveryone eyes
Revealoffender eye skull
Revealtop eye crown
Block shield
Fish fish
LoseCatch dashing-away
Point plus
Reveal eye
Steal hook
`;

/** Themes of a farm: the thing, and the wood's light, middle and dark colours. */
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
