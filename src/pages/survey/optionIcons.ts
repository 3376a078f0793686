import type { Component } from 'vue'
import IconAmphora from '~icons/fluent-emoji-flat/amphora'
import IconArtistPalette from '~icons/fluent-emoji-flat/artist-palette'
import IconAutomobile from '~icons/fluent-emoji-flat/automobile'
import IconBackpack from '~icons/fluent-emoji-flat/backpack'
import IconBentoBox from '~icons/fluent-emoji-flat/bento-box'
import IconBeverageBox from '~icons/fluent-emoji-flat/beverage-box'
import IconBriefcase from '~icons/fluent-emoji-flat/briefcase'
import IconBus from '~icons/fluent-emoji-flat/bus'
import IconBustsInSilhouette from '~icons/fluent-emoji-flat/busts-in-silhouette'
import IconCamera from '~icons/fluent-emoji-flat/camera'
import IconCheckMarkButton from '~icons/fluent-emoji-flat/check-mark-button'
import IconClassicalBuilding from '~icons/fluent-emoji-flat/classical-building'
import IconCompass from '~icons/fluent-emoji-flat/compass'
import IconCook from '~icons/fluent-emoji-flat/cook'
import IconCookie from '~icons/fluent-emoji-flat/cookie'
import IconCouchAndLamp from '~icons/fluent-emoji-flat/couch-and-lamp'
import IconCutOfMeat from '~icons/fluent-emoji-flat/cut-of-meat'
import IconForkAndKnifeWithPlate from '~icons/fluent-emoji-flat/fork-and-knife-with-plate'
import IconGemStone from '~icons/fluent-emoji-flat/gem-stone'
import IconGlowingStar from '~icons/fluent-emoji-flat/glowing-star'
import IconGraduationCap from '~icons/fluent-emoji-flat/graduation-cap'
import IconHandbag from '~icons/fluent-emoji-flat/handbag'
import IconHandshake from '~icons/fluent-emoji-flat/handshake'
import IconHotDog from '~icons/fluent-emoji-flat/hot-dog'
import IconHotel from '~icons/fluent-emoji-flat/hotel'
import IconHouseWithGarden from '~icons/fluent-emoji-flat/house-with-garden'
import IconHouses from '~icons/fluent-emoji-flat/houses'
import IconLotionBottle from '~icons/fluent-emoji-flat/lotion-bottle'
import IconLuggage from '~icons/fluent-emoji-flat/luggage'
import IconMobilePhone from '~icons/fluent-emoji-flat/mobile-phone'
import IconMoneyWithWings from '~icons/fluent-emoji-flat/money-with-wings'
import IconMosque from '~icons/fluent-emoji-flat/mosque'
import IconOpenBook from '~icons/fluent-emoji-flat/open-book'
import IconPackage from '~icons/fluent-emoji-flat/package'
import IconPalmTree from '~icons/fluent-emoji-flat/palm-tree'
import IconPerson from '~icons/fluent-emoji-flat/person'
import IconPottedPlant from '~icons/fluent-emoji-flat/potted-plant'
import IconPoultryLeg from '~icons/fluent-emoji-flat/poultry-leg'
import IconPrayerBeads from '~icons/fluent-emoji-flat/prayer-beads'
import IconRedPaperLantern from '~icons/fluent-emoji-flat/red-paper-lantern'
import IconRocket from '~icons/fluent-emoji-flat/rocket'
import IconRunningShoe from '~icons/fluent-emoji-flat/running-shoe'
import IconSalt from '~icons/fluent-emoji-flat/salt'
import IconSheafOfRice from '~icons/fluent-emoji-flat/sheaf-of-rice'
import IconShoppingBags from '~icons/fluent-emoji-flat/shopping-bags'
import IconSparkles from '~icons/fluent-emoji-flat/sparkles'
import IconSpeakingHead from '~icons/fluent-emoji-flat/speaking-head'
import IconSpeechBalloon from '~icons/fluent-emoji-flat/speech-balloon'
import IconSponge from '~icons/fluent-emoji-flat/sponge'
import IconTokyoTower from '~icons/fluent-emoji-flat/tokyo-tower'
import IconTwoHearts from '~icons/fluent-emoji-flat/two-hearts'
import IconWomanWithHeadscarf from '~icons/fluent-emoji-flat/woman-with-headscarf'
import IconWorldMap from '~icons/fluent-emoji-flat/world-map'
import IconWrappedGift from '~icons/fluent-emoji-flat/wrapped-gift'

/** Icons of the survey's options, by option value. */
export const optionIcons: Partial<Record<string, Component>> = {
  trader: IconHandshake,
  consumer: IconShoppingBags,
  tourist: IconLuggage,
  student: IconGraduationCap,
  supplier: IconPackage,
  other: IconGlowingStar,
  food: IconForkAndKnifeWithPlate,
  visit: IconCamera,
  shop: IconShoppingBags,
  ai_plan: IconSparkles,
  full_customization: IconCompass,
  premium_small_group: IconGemStone,
  budget_group_tour: IconBus,
  professional_guiding: IconWorldMap,
  car_with_guide: IconAutomobile,
  social: IconSpeechBalloon,
  student_travel: IconBackpack,
  language_exchange: IconSpeakingHead,
  remittance_service: IconMoneyWithWings,
  entrepreneurship: IconRocket,
  halal_snacks: IconCookie,
  halal_snacks_sweets: IconCookie,
  beverages: IconBeverageBox,
  halal_beverages: IconBeverageBox,
  ready_to_eat: IconBentoBox,
  seasonings: IconSalt,
  halal_seasonings: IconSalt,
  halal_meat_poultry: IconPoultryLeg,
  halal_processed_meat: IconHotDog,
  halal_certified_food: IconCheckMarkButton,
  dates_dried_fruits: IconPalmTree,
  muslim_fashion: IconWomanWithHeadscarf,
  muslim_apparel: IconWomanWithHeadscarf,
  modest_activewear: IconRunningShoe,
  prayer_essentials: IconPrayerBeads,
  ramadan_eid_goods: IconRedPaperLantern,
  personal_care: IconLotionBottle,
  halal_personal_care: IconLotionBottle,
  halal_cleaning_products: IconSponge,
  home_decor: IconPottedPlant,
  islamic_home_decor: IconPottedPlant,
  islamic_books_gifts: IconWrappedGift,
  islamic_educational: IconOpenBook,
  islamic_electronics: IconMobilePhone,
  halal_travel_kits: IconHandbag,
  ingredients: IconSheafOfRice,
  halal_restaurant: IconCook,
  tour_service_provider: IconBus,
  halal_friendly_accommodation: IconHotel,
  solo: IconPerson,
  couple: IconTwoHearts,
  family: IconHouseWithGarden,
  friends: IconBustsInSilhouette,
  business: IconBriefcase,
  landmark: IconTokyoTower,
  historic: IconClassicalBuilding,
  museum: IconAmphora,
  mosque: IconMosque,
  street: IconHouses,
  halal_food: IconCutOfMeat,
  prayer: IconMosque,
  cultural: IconArtistPalette,
  language: IconSpeakingHead,
  comfort: IconCouchAndLamp,
  cost_effective: IconGemStone,
}
