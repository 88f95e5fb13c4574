/// <summary>
/// Makes every save safe to use, also one that was damaged or edited. Sections, lists and texts that a file lacks need
/// no repair, since reading fills in those of a new save.
/// </summary>
public static class SaveRepairs
{
    /// <summary>False when the save had a run that can't be continued. That run is gone.</summary>
    public static bool Repair(GameSaveData data)
    {
        RepairAccount(data.server);
        // Before the run is looked at: the time of one that can't go on counts, too.
        PlayTime.EnsureCounted(data);
        RepairDevice(data.local, data.server);
        BlessingUnlocks.AddInitial(data.server);

        ActiveRunData run = data.activeRun;
        RunRepairs.Repair(run);

        AchievementRecords.Repair(data.server);
        RepairHeroChoices(data.local);
        HeroRecords.AddMissing(data.server);

        bool isPlayable = RunRepairs.RepairPlace(run);
        RunRepairs.RepairSecretRooms(run.progress);
        // Asked last, since the run may have ended just now.
        if (!run.runInProgress)
        {
            run.runtimeStageLoop = 0;
            run.runtimeKarmaGaugePoints = 0;
            // Who was at his result or at Hazel's can still spend it.
            if (!EmptyRun.IsAtResult(run) && !EmptyRun.IsAtHazel(run))
                run.runtimeKarmaPoints = 0;
        }
        return isPlayable;
    }

    static void RepairAccount(ServerAuthorityData server)
    {
        var fresh = new ServerAuthorityData();
        server.goldenKey = Math.Max(0, server.goldenKey);
        server.dimensionKey = Math.Max(0, server.dimensionKey);
        server.rootKey = Math.Max(0, server.rootKey);
        server.starSeed = Math.Max(0, server.starSeed);
        server.grindstone = Math.Max(0, server.grindstone);
        server.phantasmStone = Math.Max(0, server.phantasmStone);
        server.equipmentGachaPityCount = Math.Max(0, server.equipmentGachaPityCount);
        server.equipmentPickupEventCount = Math.Max(0, server.equipmentPickupEventCount);
        if (server.equipmentGachaPityTarget <= 0)
            server.equipmentGachaPityTarget = fresh.equipmentGachaPityTarget;
        if (server.equipmentPickupEventTarget <= 0)
            server.equipmentPickupEventTarget = fresh.equipmentPickupEventTarget;
        server.astraAcknowledgedMilestoneTotalLevel = Math.Clamp(
            server.astraAcknowledgedMilestoneTotalLevel,
            0,
            AstraLevels.MostOfBoth
        );
        server.astraAttackLevel = Math.Clamp(server.astraAttackLevel, 0, AstraLevels.MostOfOne);
        server.astraHpLevel = Math.Clamp(server.astraHpLevel, 0, AstraLevels.MostOfOne);
        server.dailyEventModeAdGoldenKeyCount = Math.Max(0, server.dailyEventModeAdGoldenKeyCount);
        server.dailyEventModeAdDimensionKeyCount = Math.Max(0, server.dailyEventModeAdDimensionKeyCount);
        server.dailyEventModeAdRootKeyCount = Math.Max(0, server.dailyEventModeAdRootKeyCount);
        server.highestNormalStageCleared = Math.Max(-1, server.highestNormalStageCleared);
        server.RefreshEventModeUnlocks();

        // The levels that can be chosen follow from what was cleared, whatever was stored. Stardust has no such rule.
        server.chapterClearCount = Math.Max(0, server.chapterClearCount);
        server.highestChapterCleared = Math.Max(-1, server.highestChapterCleared);
        server.highestGoldenGhoulCleared = Math.Max(0, server.highestGoldenGhoulCleared);
        server.goldenGhoulRewardLevel = EventModeData.GetGoldenGhoulMaxChallengeLevelFromClears(server);
        server.highestClassicChallengeCleared = Math.Max(0, server.highestClassicChallengeCleared);
        server.classicChallengeLevel = EventModeData.GetClassicMaxChallengeLevelFromClears(server);
        server.stardustLevel = Math.Max(1, server.stardustLevel);
        server.highestStardustCleared = Math.Max(0, server.highestStardustCleared);
    }

    static void RepairDevice(LocalData local, ServerAuthorityData server)
    {
        if (server.campTutorialDone)
            local.dailyAttendanceCampIconUnlocked = true;
        local.lastRecordedCombatPower = Math.Max(0, local.lastRecordedCombatPower);
        local.hiddenMineFloorProgress = Math.Max(0, local.hiddenMineFloorProgress);
        // Without a pickaxe, the next one must be on its way. If it isn't, the mine was never entered.
        if (
            local.hiddenMineGoldenPickaxe < 0
            || local
                is { hiddenMineGoldenPickaxe: 0, hiddenMinePickaxeLastTicks: <= 0, hiddenMinePickaxeRegenTimer: <= 0 }
        )
            local.hiddenMineGoldenPickaxe = MineRules.MostPickaxes;
        local.hiddenMinePickaxeRegenTimer = Math.Max(0, local.hiddenMinePickaxeRegenTimer);
    }

    static void RepairHeroChoices(LocalData local)
    {
        local.selectedPlayerType = HeroRecords.Clamp(local.selectedPlayerType);

        List<CharacterSkinSelectionLocalSave> skins = [];
        foreach (CharacterSkinSelectionLocalSave given in local.characterSkinSelections)
        {
            PlayerType type = HeroRecords.Clamp(given.type);
            skins.Replace(
                skin => skin.type == type,
                new() { type = type, selectedSkinIndex = Math.Max(0, given.selectedSkinIndex) }
            );
        }
        local.characterSkinSelections = skins;
        local.characterSupportLoadouts = HeroSupports.Clean(local.characterSupportLoadouts);
    }
}
