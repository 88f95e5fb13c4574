using System.Collections.Frozen;
using static NewestCopy;

/// <summary>
/// What earlier versions of the game have written otherwise into the marks of copies. Nobody writes that any more, but
/// it lies in old saves, and comes from devices that weren't brought up to date.
/// </summary>
static class OldMarks
{
    /// <summary>
    /// The fields that count in a <see cref="Fingerprint"/> even while they are empty, since they did so in the first
    /// version. Nothing is ever added.
    /// </summary>
    public static readonly FrozenSet<string> FirstFields = """
        runInProgress runId runSeed runStartedAtTicks normalStageIndex campaignRoute chapterId difficulty stageIndex
        campaignObjectivePlayerHitCount stageBossDefeated continueUsed continueUsedCount adReviveUsed
        runRewardMultiplier runRewardScale progress gameMode currentStage currentStageIndex currentFloorInStage
        selectedNormalStageIndex currentStageData stageNumber roomSequence stageSeed completedStageIndices rooms
        selectedEventModeLevel selectedWaveModeChapterId pendingEventRefundMode pendingEventRefundKeyType
        pendingEventRefundKeyAmount pendingEventRefundAttemptId currentEventAttemptId inSecretRoom secretRoomType
        secretRoomVisitId preparedSecretRoomType preparedSecretRoomEncounterId linearStageState stageType nodesPerStage
        defaultFloorsPerNode stageOrderIndex classicRun rewardClaimId selectionSeed currentSegmentIndex
        currentGlobalFloorIndex selectedStages highestCheckpointFloorClearedThisRun campBlessSeed
        campTempleBlessingConsumedThisCycle campRunStartBlessSeed campRunStartCursedSlots4x4 campRunStartCursedSlots3x3
        campRunStartBingoSize pendingNormalRunCampBlessing instanceId itemId baseGrade activeTags customStateValue
        maxHpRecovery initialized maximumConstant maximumPercent sourceOfferKey fromKarmaShopResonanceGrant
        pendingNormalRunCampBlessingBoardSize pendingNormalRunCampBlessingQueue campCurseRevealShownThisCycle
        campReturnedFromDungeonThisRun pendingCampPriorityBlessItemIds pendingCampBossBlessingUnlockNotificationItemIds
        campHubBingoPlacement bingoSize bingoBoard bingoBoard3x3 cursedSlots cursedSlots3x3 resonanceBlessings player
        playerId playerType currentHp bingoClampedHp currentShield currentEnergy permanentStatPoints ownedBlessings
        acquiredKarmaCards positiveId negativeId grade negativeDurationFloors negativeElapsedFloors negativePurified
        negativeLastProgressFloor isDefeated isReviveUsed inventory gold keys pickaxes items stones karmaShopGrantGold
        karmaShopGrantKeys karmaShopGrantPickaxes karmaShopPermHp karmaShopPermAttack karmaShopPermDefence
        karmaShopPermCritRate karmaShopPermCritDamage karmaShopPermMoveSpeed karmaShopPermAttackSpeed
        karmaShopPermCooldown karmaShopPermRange karmaShopPermChargeTime karmaShopPermDamageReductionRate
        karmaShopPermCurseCount karmaShopPermShield karmaShopSessionShieldAmount karmaShopPendingResonanceStones
        karmaShopPendingCurseRemovals karmaShopSessionCursesRemovedCount runtimeStageLoop runtimeKarmaPoints
        runtimeKarmaGaugePoints runtimePlaySeconds rngEventSeq nextPickupSpawnSeq karmaRng seed catalogVersion
        algorithmVersion karmaOfferSnapshots owedKarmaChoiceLevels runContentPolicy schemaVersion revision
        disabledBlessItemIds disabledKarmaPositiveEffectIds disabledKarmaNegativeEffectIds runtimeKarmaGaugeIsOfLevel
        kills countedDrops
        """.Split((char[]?)null).ToFrozenSet();

    /// <summary>
    /// Reads the <see cref="CopiedThings"/> of the first two versions; null for any other text. They haven't counted
    /// the stones on the board, so all that lie there were in their copy.
    /// </summary>
    public static CopiedThings? Read(string text, LocalData local, CopiedPlace place)
    {
        return text.Split('/') switch
        {
            [['n', .. var runs], var goods, .. var blessings] => New(ReadNumber(runs), goods, blessings),
            [var runs, var goods, .. var blessings] => New(ReadNumber(runs) - CountedOnce(), goods, blessings),
            _ => null,
        };

        // The first version has also counted runs of other modes, and the one that wasn't over yet.
        int CountedOnce() => local.runCount - local.normalRunCount + (place is PlaceInRun ? 1 : 0);

        static CopiedThings New(int runs, string goods, string[] blessings) =>
            new(runs, goods, int.MaxValue, [.. blessings.Select(ReadNumber)]);
    }

    /// <summary>
    /// The <see cref="HazelsGoods.PrintOf"/> of a version that has counted the stones of resonance among the goods.
    /// </summary>
    public static string PrintOfGoods(ActiveRunData run)
    {
        var all = new RunInventory();
        ReadyInventory.Copy(ReadyInventory.LastOf(run), all);
        return Fingerprint.Of(all);
    }
}
