/// <summary>What a daily quest counts.</summary>
public enum DailyQuestType
{
    /// <summary>
    /// A DailyQuestRule that sets no questType has this one, because it is zero.
    /// </summary>
    HeroGacha = 0,
    EquipmentGacha = 1,
    HeroChange = 2,
    UseElevator = 3,
    OpenChest = 4,
    VisitKarmaShop = 5,
    BuyFromZeriz = 6,
    KillMonster = 7,
    UseSatiety = 8,
    KillGoldenGhoul = 9,
}
