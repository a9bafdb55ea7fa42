/** Pictures of one thing: the key, then the thing of the emoji set, then a smaller one in the corner where it helps. */
export const THINGS = `
alert warning
info information
info_brown information
fsticky pushpin
flock locked
icon_farm house-with-garden
icon_faces grinning-face
pin round-pushpin
pin_left pushpin
pin_right round-pushpin

icon_barnbucks dollar-banknote
icon_bb dollar-banknote
icon_bbs dollar-banknote
icon_covidBB dollar-banknote microbe
icon_covidCC coin microbe
icon_covidVC gem-stone microbe
icon_creditPromos gem-stone label
icon_credits gem-stone
icon_vc gem-stone
icon_crop_coin coin
icon_fc coin
icon_silver 2nd-place-medal
icon_fynDay spiral-calendar sunflower
icon_elves person-elf
icon_fwb1 handshake star
icon_fwbx handshake glowing-star
iconfwb handshake
iconfwbx handshake glowing-star
badge_fwbx handshake glowing-star
icon_giftingFeeDiscount wrapped-gift label
icon_mysteryGiftHarvest wrapped-gift red-question-mark
icon_offline grey-heart
icon_online green-circle
online green-circle
icon_requestItems outbox-tray
icon_requiredItems clipboard
icon_vipHeirloomHarvest sheaf-of-rice crown
icon_writemail envelope pencil
iconTP balance-scale

crops_40 ear-of-corn
customs_40 artist-palette
items_40 toolbox
livestock_40 cow-face
sales_40 label
trees_40 deciduous-tree
exit_50 door
forums_50 speech-balloon
leaders_50 trophy
settings_50 gear
stamp_50 spiral-calendar
wallet_50 purse
hammer_auctionable_50 hammer
hammer_nonauctionable_50 hammer prohibited
AuctionClosed50 hammer check-mark
AuctionEndingSoon50 hammer hourglass-not-done
BidIncreased50 hammer up-arrow
CashDeposited50 money-bag check-mark
InsufficientFunds50 money-bag cross-mark
Outbid50 hammer cross-mark
TimeAdded50 hourglass-not-done plus
TopBidder50 hammer crown
calendar_200 spiral-calendar
monthlyMystery_200 wrapped-gift red-question-mark
newsletter_200 newspaper
sparkles_300 sparkles
pedia_500 open-book seedling
auction_50 hammer
auction_50_winter hammer snowflake
tradingPost_80 balance-scale
tradingPost_80_winter balance-scale snowflake
workshop_50 hammer-and-wrench
workshop_50_winter hammer-and-wrench snowflake
zedo_50 package
zedo_50_fall package maple-leaf
zedo_50_spring package tulip
zedo_50_summer package sun
zedo_50_winter package snowflake
farm_50 house-with-garden
farm_50_fall house-with-garden maple-leaf
farm_50_spring house-with-garden tulip
farm_50_summer house-with-garden sun
farm_50_winter house-with-garden snowflake
store_50 shopping-cart
store_50_fall shopping-cart maple-leaf
store_50_spring shopping-cart tulip
store_50_summer shopping-cart sun
store_50_winter shopping-cart snowflake
friends_50 busts-in-silhouette
friends_50_fall busts-in-silhouette maple-leaf
friends_50_summer busts-in-silhouette sun
team_50 rosette
team_50_fall rosette maple-leaf
team_50_summer rosette sun
zedoLevels_2 package up-arrow
zedoLevels_2_fall package maple-leaf
zedoLevels_2_spring package tulip
zedoLevels_2_summer package sun
zedoLevels_2_winter package snowflake
zedoLevelSingle package
zedoLevelSingle_fall package maple-leaf
zedoLevelSingle_spring package tulip
zedoLevelSingle_summer package sun
zedoLevelSingle_winter package snowflake
cycle clockwise-vertical-arrows
cycle_winter clockwise-vertical-arrows snowflake
cycle_brown clockwise-vertical-arrows
cycle_brown_winter clockwise-vertical-arrows snowflake

breederheart red-heart
breederheart2 two-hearts
breederheart3 revolving-hearts
face_bad frowning-face
face_good grinning-face-with-smiling-eyes
face_okay neutral-face
lootbox_0 package
lootbox_1 wrapped-gift
lootbox_2 wrapped-gift crown
wandLevel1 magic-wand
wandLevel2 magic-wand star
wandLevel3 magic-wand glowing-star
FWB_BabyMechPig pig-face gear
FWB_extrafriendplanting seedling plus
FWB_group busts-in-silhouette handshake
FWB_LandUnlock unlocked seedling

bat_sprite bat
blingBox trophy
blueAndRed boxing-glove
Build hammer-and-wrench
Feed canned-food
Input inbox-tray
Water sweat-droplets
Rare gem-stone star
burstTrans collision
chat_icon speech-balloon
check check-mark
green_checkmark check-mark
leaderboardCheck check-mark
cherry cherries
cowExclamation cow-face red-exclamation-mark
cowLove cow-face red-heart
cowWarning cow-face warning
grumpyCow cow-face angry-face
tutorial_cow cow-face
elves person-elf
email_icon e-mail
email_icon_new e-mail red-exclamation-mark
gotMail incoming-envelope
expandZedo package plus
styleZedo package artist-palette
farmFriends busts-in-silhouette seedling
fbHelper handshake
fertilizer bucket seedling
frenzy high-voltage
friend_plot seedling bust-in-silhouette
friends_icon busts-in-silhouette
gift_unknown wrapped-gift red-question-mark
globe_icon globe-with-meridians
globe_icon_brown globe-showing-europe-africa
goToFarm house-with-garden right-arrow
hand backhand-index-pointing-up
hof classical-building
item_missing package red-question-mark
unknowItem package red-question-mark
leaderIcon trophy
lonelyfarmer farmer
megaphone megaphone
megaphoneBrown loudspeaker
dovSpin slot-machine
dovSpinNow slot-machine red-exclamation-mark
merch t-shirt
oxPlow ox
paypal credit-card
plantedBy seedling bust-in-silhouette
plot_rent1 seedling key
plotRent1 seedling key
snow snowflake
stamped check-mark-button
star star
swapIcon left-right-arrow
swapIconSmall left-right-arrow
teamfinder_icon rosette magnifying-glass-tilted-left
thumbsDown thumbs-down
thumbsUp thumbs-up
treehouseResting deciduous-tree zzz
viewHeart eye red-heart
VS_stars crossed-swords
witch_sprite person-mage
write pencil
MH_logo cat-face
MH_promo cat-face wrapped-gift
FYNTailrally cat-face chequered-flag

status_bugs bug
status_build hammer
status_food canned-food
status_ghost ghost
status_harvest basket
status_input inbox-tray
status_melt snowman
status_off zzz
status_petting raised-hand
status_trade balance-scale
status_unwrap wrapped-gift
status_water droplet

fish_crown crown
fish_float red-circle
fish_medal0 1st-place-medal
fish_medal1 2nd-place-medal
fish_medal2 3rd-place-medal
fish_none fish prohibited
fish_rod fishing-pole
fish_splash sweat-droplets

mewheist_fynLogo sunflower
mewheist_MewheistLogo cat-face
mewheist_nalasheet cat
mewheist_playButton play-button
mewheist_plot seedling
mewheist_purrfessor cat-face graduation-cap
mewheist_sheetbox package

derby_fish_big shark
derby_fish_medium tropical-fish
derby_fish_small fish
derby_fish_random fish red-question-mark
derby_tier1Icon 3rd-place-medal
derby_tier2Icon 2nd-place-medal
derby_tier3Icon 1st-place-medal
derby_crown crown
derby_menu_icon fishing-pole
derby_mysterybox_rays glowing-star
derby_raft wood
derby_raft_empty wood
derby_woodenBoat canoe
derby_finalStanding_bronze 3rd-place-medal
derby_finalStanding_silver 2nd-place-medal
derby_finalStanding_gold 1st-place-medal
derby_finalStanding_goldenplaque trophy
derby_finalStanding_goldenplaque2 trophy star
derby_finalStanding_medals sports-medal
derby_finalStanding_medal_heavycatch sports-medal shark
derby_finalStanding_medal_heavycatchribbon reminder-ribbon shark
derby_finalStanding_medal_pirate sports-medal skull-and-crossbones
derby_finalStanding_medal_pirateribbon reminder-ribbon skull-and-crossbones
derby_finalStanding_medal_totalweight sports-medal balance-scale
derby_finalStanding_medal_totalweightribbon reminder-ribbon balance-scale
derby_finalStanding_title_scroll scroll
derby_finalStanding_title_scroll2 scroll

dialog_badge rosette
emo_RollOverEmote dog-face
emo_JingleEmote bell
`;

/** What the buttons of a plot show, on a round wooden ground. */
export const ACTIONS = `
activatefarmhand farmer
zedo package
build hammer-and-wrench
changefarmhand farmer clockwise-vertical-arrows
changeplot seedling clockwise-vertical-arrows
clearplot broom
crowbar hammer
detox test-tube
donate open-hands
endcontest chequered-flag
facebook thumbs-up
feed canned-food
fertilize bucket
gift wrapped-gift
harvest basket
help sos-button
inject syringe
input inbox-tray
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
store shopping-cart
swap left-right-arrow
test petri-dish
trade balance-scale
trickTreat jack-o-lantern
unwrap wrapped-gift sparkles
upgrade up-arrow
usemunchies popcorn
vanity mirror
wand magic-wand
water sweat-droplets
zedo_fall package maple-leaf
zedo_spring package tulip
zedo_summer package sun
zedo_winter package snowflake
store_fall shopping-cart maple-leaf
store_spring shopping-cart tulip
store_summer shopping-cart sun
store_winter shopping-cart snowflake
setasprofilepicture_summer framed-picture sun
setasprofilepicture_winter framed-picture snowflake
`;

/** The boards of the best farmers. */
export const BOARDS = `
MostHelpful raising-hands
MostHelpful_Bug bug
MostHelpful_Donor open-hands
MostHelpful_Feed canned-food
MostHelpful_Water sweat-droplets
TopContest_Cockerel rooster
TopGifter wrapped-gift
TopHarvest_Animals cow-face
TopHarvest_Overall basket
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

/** Themes of a farm: the thing, the colour of the wood, and that of its edge. */
export const VIP_THEMES = `
antiValentines broken-heart #7a5a8c #4a3358
autumn maple-leaf #c9762f #85471a
beach palm-tree #e5c27a #b08a45
castle castle #9aa0a8 #656b73
cherry cherries #d98a9a #a3495f
chocolate chocolate-bar #7b4a2b #4d2a14
christmas1 christmas-tree #b53a2f #7a2119
christmas2 snowman #4f9a5b #2e6638
clover four-leaf-clover #6fae4e #3f7528
easter rabbit-face #c7a6dd #8f6aab
halloween1 jack-o-lantern #5a4a6b #33283f
halloween2 ghost #e0832f #9a5213
icecream soft-ice-cream #f2b6c6 #c97a90
mardiGras performing-arts #8a57b8 #5a3180
peach peach #f5b08a #c97a50
peony rosette #e58bb0 #ac5279
rainbow rainbow #6fb7e0 #3c84ae
rose rose #c9566b #8c2d40
spring tulip #9ccf6a #5f9436
`;
