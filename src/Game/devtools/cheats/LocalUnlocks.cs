using Engine;

/// <summary>
/// For developers: unlocks modes and blessings in the save of this device. The server isn't told, and its next answer
/// may take them back.
/// </summary>
public static class LocalUnlocks
{
    /// <summary>All event modes are open once this stage, counted from 0, is cleared.</summary>
    static int EventModeUnlockStageIndex => SpecialMode.All.Max(static mode => mode.FromStage) - 1;

    public static void UnlockEventModes()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ServerAuthorityData account = save.Server;
        account.highestNormalStageCleared = Math.Max(account.highestNormalStageCleared, EventModeUnlockStageIndex);
        account.RefreshEventModeUnlocks();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        RefreshEventModes();
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.event_modes.unlocked"));
    }

    /// <summary>Unlocks them in the codex, too.</summary>
    public static void CheatUnlockAllBlessingsLocal()
    {
        List<int> all =
        [
            .. DataManager
                .Instance.ItemDB.GetItemsByCategory(ItemCategory.Blessing)
                .OfType<Bless>()
                .Select(static blessing => blessing.itemID)
                .Order(),
        ];
        SaveLoadDataManager.Instance.ApplyBlessUnlockSnapshot(all, all, save: true);
        KarmaManager.Instance.NotifyShopStateChanged();
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format("cheat.blessings.unlocked", all.Count));
    }

    /// <summary>Writes the list of modes anew, if it was ever opened.</summary>
    public static void RefreshEventModes() =>
        Game.Current.Scenes.Find<EventModePopupController>(alsoInactive: true)?.OnPopupOpened();
}
