using Engine;

/// <summary>Whether something waits behind a door of the camp, from what the device knows.</summary>
public static class CampNews
{
    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;
    static UserCurrencyManager? Purse => UserCurrencyManager.InstanceOrNone;

    public static bool IsWaiting(CampPinTarget target) =>
        target switch
        {
            CampPinTarget.Shop => ShopNews.HasSupply || ShopNews.HasBox || ShopNews.HasGems,
            CampPinTarget.Membership => ShopNews.HasGems,
            CampPinTarget.EventMode => HasModes(),
            CampPinTarget.Quest => DailyQuestManager.InstanceOrNone is { IsInitialized: true } quests
                && (quests.CanClaimMilestone() || quests.GetClaimableQuests().Count > 0)
                || AchievementManager.InstanceOrNone?.HasClaimableAchievementRewards() == true,
            CampPinTarget.Dictionary => CodexNews.HasHeroDictionaryAttention()
                || CodexNews.HasUnseenBlessDictionaryEntry(),
            CampPinTarget.EquipmentInventory => EquipmentNews.HasAny(),
            CampPinTarget.StoneInventory => Save?.HasPendingStoneInventoryPin() == true,
            CampPinTarget.CollectionInventory => Save?.HasPendingCollectionInventoryPin() == true,
            CampPinTarget.Astra => AstraManager.InstanceOrNone is { } astra
                && CampUnlocks.IsAstraCampProgressUnlocked()
                && (astra.CanExecuteAttackUpgrade() || astra.CanExecuteHpUpgrade()),
            // The guests of the camp show the others by themselves.
            _ => false,
        };

    /// <summary>One that is new, or a key for one.</summary>
    static bool HasModes()
    {
        if (Save is not { } save)
            return false;
        bool hasClassic = ModeUnlocks.IsOpen(GameModeType.Classic),
            hasGhoul = ModeUnlocks.IsOpen(GameModeType.GoldenGhoul),
            hasStardust = ModeUnlocks.IsOpen(GameModeType.Stardust);
        return (hasClassic || hasGhoul || hasStardust)
                && save.HasPendingSpecialDungeonUnlockPin(hasClassic, hasGhoul, hasStardust)
            || hasGhoul && Purse?.GoldenKey > 0
            || hasStardust && Purse?.RootKey > 0;
    }
}
