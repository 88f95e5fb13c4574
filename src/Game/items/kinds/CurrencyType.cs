/// <summary>
/// The kinds of money. From <see cref="CatalystStone"/> on they belong to the account, and not to the run.
/// </summary>
public enum CurrencyType
{
    GoldCoin = 0,
    SilverCoin = 1,
    Key = 2,
    Pickaxe = 3,
    CatalystStone = 4,
    CatalystFragment = 5,
    StarGem = 6,
    FragmentBronik = 7,
    FragmentBelfa = 8,
    FragmentLuen = 9,
    FragmentBrogan = 10,
    FragmentMukhyeon = 11,
    FragmentE100 = 12,
    FragmentKaen = 13,
    FragmentKaron = 14,
    EquipmentFragmentNormal = 15,
    EquipmentFragmentAdvanced = 16,
    EquipmentFragmentRare = 17,
    EquipmentFragmentEpic = 18,
    EquipmentFragmentLegend = 19,
    PreservedFood = 20,
    Chocolate = 21,
    UniversalFragment = 22,
    EventCoin = 23,
    StarSeed = 24,
    Grindstone = 25,
    PhantasmStone = 26,
}
