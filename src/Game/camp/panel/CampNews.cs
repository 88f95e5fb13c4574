/*
 * Answers, for one door at a time, whether something waits behind it, by asking the managers at
 * the moment of the call. Nothing is stored, so an answer is only as fresh as the last call.
 * CampPinCoordinator calls it when a service reports a change and hands the result to the dots, so
 * a new condition here also needs a matching event there.
 */
using Engine;

/// <summary>Whether something waits behind a door of the camp, from what the device knows.</summary>
public static class CampNews
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>
    /// In the quest case `&amp;&amp;` binds before `||`, so a claimable achievement counts even
    /// while the daily quests are not initialized.
    /// </summary>
    public static bool IsWaiting(CampPinTarget target) =>
        target switch
        {
            CampPinTarget.Shop => ShopNews.HasSupply || ShopNews.HasBox || ShopNews.HasGems,
            CampPinTarget.Membership => ShopNews.HasGems,
            CampPinTarget.EventMode => HasModes(),
            CampPinTarget.Quest => DailyQuestManager.Instance.IsInitialized
                && (
                    DailyQuestManager.Instance.CanClaimMilestone()
                    || DailyQuestManager.Instance.GetClaimableQuests().Count > 0
                )
                || AchievementManager.Instance.HasClaimableAchievementRewards(),
            CampPinTarget.Dictionary => CodexNews.HasHeroDictionaryAttention()
                || CodexNews.HasUnseenBlessDictionaryEntry(),
            CampPinTarget.EquipmentInventory => EquipmentNews.HasAny(),
            CampPinTarget.StoneInventory => Save.HasPendingStoneInventoryPin(),
            CampPinTarget.CollectionInventory => Save.HasPendingCollectionInventoryPin(),
            CampPinTarget.Astra => CampUnlocks.IsAstraCampProgressUnlocked()
                && (AstraManager.Instance.CanExecuteAttackUpgrade() || AstraManager.Instance.CanExecuteHpUpgrade()),
            // The guests of the camp show the others by themselves.
            _ => false,
        };

    /// <summary>One that is new, or a key for one.</summary>
    static bool HasModes()
    {
        bool hasClassic = ModeUnlocks.IsOpen(GameModeType.Classic),
            hasGhoul = ModeUnlocks.IsOpen(GameModeType.GoldenGhoul),
            hasStardust = ModeUnlocks.IsOpen(GameModeType.Stardust);
        // Keys count only for a mode that is open: with 3 golden keys, the ghoul mode closed and
        // nothing else pending, the result is false.
        return (hasClassic || hasGhoul || hasStardust)
                && Save.HasPendingSpecialDungeonUnlockPin(hasClassic, hasGhoul, hasStardust)
            || hasGhoul && Purse.GoldenKey > 0
            || hasStardust && Purse.RootKey > 0;
    }
}
