/*
 * Finds out by reflection which fields a merge of two saves leaves behind, so that a new field
 * can't be forgotten. The constructor gives the fields of one save values that a new save doesn't
 * have, and merges it into an empty save. A field that is still as in a new record afterwards was
 * not merged: there, the other device's value would count. The tests compare the names of such
 * fields with the lists kept by hand at the top, once for the whole merge and once for GainsMerge
 * alone. A last test looks into the merged lists of records for values that were dropped on the
 * way.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json.Nodes;
using Xunit;

/// <summary>
/// The save of another device comes with all its fields. What must not be lost here has to be merged, and nobody would
/// notice a new field that was forgotten.
/// </summary>
public sealed class MergedFieldsTests : IDisposable
{
    /// <summary>
    /// The fields that count as he has left them last. What only ever grows, is opened or is hidden doesn't belong
    /// here, unless a line says why its loss does no harm.
    /// </summary>
    const string FromOtherDevice = """
        LocalData
        # Only statistics know of them.
        runCount deathCount totalPlaySeconds lastLaunchCounterResetDate launchCountToday launchCountTotal
        # Nobody asks for them any more.
        viewedNoticeIds actionSpeedBoostExpireUtcTicks limitedPackageAutoPopupSuppressToday
        # At worst, the scores of a day are sent twice.
        lastLeaderboardSyncDate
        # Both saves are of the same player.
        lastKnownFirebaseUid
        # Where the map opens.
        lastEnteredCampaignRoute
        # People talk about the last run of the camp that goes on.
        lastRun
        # The server knows the floor and the pickaxes, and the rocks belong together.
        hiddenMineFloorProgress hiddenMineGoldenPickaxe hiddenMinePickaxeRegenTimer hiddenMinePickaxeLastTicks
        hiddenMineRockSaveJson hiddenMineLayouts lastSpecialRooms
        # The list of what was found in the last visit. It has been paid already.
        hiddenMineVisitGrindstone hiddenMineVisitStoneShard hiddenMineVisitStonesJson

        # The run or camp that goes on.
        ProgressSave
        gameMode currentStage currentStageIndex currentFloorInStage selectedNormalStageIndex currentStageData
        completedStageIndices rooms selectedEventModeLevel selectedWaveModeChapterId pendingEventRefundMode
        pendingEventRefundKeyType pendingEventRefundKeyAmount pendingEventRefundAttemptId currentEventAttemptId
        inSecretRoom secretRoomType secretRoomVisitId preparedSecretRoomType preparedSecretRoomEncounterId
        linearStageState classicRun campTempleBlessingConsumedThisCycle campHubBingoPlacement
        givenCampPriorityBlessItemId

        ActiveRunData
        runInProgress runId runSeed runStartedAtTicks normalStageIndex campaignRoute campaignObjectivePlayerHitCount
        stageBossDefeated continueUsed continueUsedCount adReviveUsed runRewardMultiplier runRewardScale
        runtimeStageLoop runtimeKarmaPoints runtimeKarmaGaugePoints runtimePlaySeconds rngEventSeq nextPickupSpawnSeq
        karmaRng karmaOfferSnapshots owedKarmaChoiceLevels runContentPolicy runtimeKarmaGaugeIsOfLevel kills
        countedDrops boughtForLater bossMilliseconds karmaCounter finds

        PlayerSave
        playerId playerType currentHp bingoClampedHp currentShield currentEnergy permanentStatPoints isDefeated
        isReviveUsed isPassiveReviveUsed isUnhurtOver revivalAttack maxHpBonus lostBlessings gathered

        RunInventory
        gold keys pickaxes items stones karmaShopSessionShieldAmount
        """;

    /// <summary>The fields of the account that come along, until the server's own answers correct them.</summary>
    const string CorrectedByServer = """
        ServerAuthorityData
        starGem crystalStones satiety satietyRegenTimer lastSaveTimeTicks lastSatietyChargeDate dailyAdChargeCount
        dailyGemChargeCount lastReviveAdDate dailyReviveAdCount crystalFragments preservedFood chocolate
        universalFragment eventCoin equipmentFragmentNormal equipmentFragmentAdvanced equipmentFragmentRare
        equipmentFragmentEpic equipmentFragmentLegend equipmentGachaPityCount equipmentGachaPityTarget
        equipmentPickupEventCount equipmentPickupEventTarget equipmentPaidRollLifetimeCount pendingGrants
        fragmentBronik fragmentBelfa fragmentLuen fragmentBrogan fragmentMukhyeon fragmentE100 fragmentKaen
        fragmentKaron fragmentTsubaki fragmentSilvia fragmentShaman fragmentShinobi fragmentChatri fragmentNiv
        fragmentLyncia fragmentZin fragmentRumey equipmentTicketNormal equipmentTicketAdvanced equipmentTicketRare
        equipmentTicketEpic skinTicket stoneShard accelerationTicket pickupCatalystStone ticketSunnyBeachBelpa
        unknownEquipmentNormal unknownEquipmentAdvanced unknownEquipmentRare unknownEquipmentEpic
        unknownEquipmentLegend characterProgress equipment equipmentSlotLevels stones dailyGiftSeasons battlePassList
        achievementCatalogId achievementDefinitionEntries achievementProgressEntries achievementTierStates
        achievementClaimStates achievementLastSyncedAtTicks achievementScore achievementNameplateTier
        achievementLifetimeSatietySpent goldenKey dimensionKey rootKey starSeed grindstone phantasmStone
        astraAttackLevel astraHpLevel astraAcknowledgedMilestoneTotalLevel adminProgressRollbackVersion
        lastKeyRefillDate dailyEventModeAdGoldenKeyCount dailyEventModeAdDimensionKeyCount dailyEventModeAdRootKeyCount
        lastEventModeAdEntryDate highestNormalStageCleared campaignProgress chapterClearCount highestChapterCleared
        goldenGhoulRewardLevel highestGoldenGhoulCleared classicChallengeLevel highestClassicChallengeCleared
        stardustLevel highestStardustCleared goldenGhoulModeUnlocked classicModeUnlocked bestSurviveFloorsByStage
        challengeBestFloors classicCheckpointClaimedThrough tutorialDone campTutorialDone deathTutorialStarted
        deathTutorialDone campWakeUpTutorialDone heroPickUpTutorialDone karmaTutorialDone
        epicEquipLimitedPackageEligible deathCount clearCount
        """;

    /// <summary>
    /// The fields that this device keeps when the other one's save replaces its own. But they never go into a save
    /// whose run goes on: choices, settings, and records that the server may have set back.
    /// </summary>
    const string OfOneDevice = """
        initialCharacterSelected campBonfireInteractCompleted selectedPlayerType characterSkinSelections
        characterSupportLoadouts bestSurviveFloorsByStage lastRecordedCombatPower preferredLocaleCode
        analyticsCumulativePlayTimeMs analyticsCumulativePlayTimeInitialized serverCopy normalRunCount
        limitedPackagePendingNormalRunEnd limitedPackagePendingNormalRunEndedInDeath
        limitedPackagePendingNormalRunEndStageNumber limitedPackagePendingNormalRunEndEventId
        limitedPackageStepUpUsageSeenUid limitedPackageStepUpUsageRunId limitedPackageStepUpUsageRunCompleted
        bgmVolume sfxVolume isBgmOn isSfxOn isVibrationOn isNoticeOn isNightEventNoticeOn
        """;

    /// <summary>Merging asks the game for its records.</summary>
    readonly SavedGame _game = new SavedGame().Load();

    /// <summary>A save in which each field holds something, merged into an empty one.</summary>
    readonly GameSaveData _here = new(),
        _merged = new();

    /// <summary>
    /// xUnit makes a new instance for each test, so no test sees what another has changed. Field
    /// initializers run before this body, so the game is loaded by the time the merge needs it.
    /// </summary>
    public MergedFieldsTests()
    {
        // Filling has to come first, as the lines below then set right what would contradict
        // itself. Fill writes 1 into a list of numbers, for example, so the 2 below keeps the
        // rewards carried into a run apart from those in other lists.
        Fill(_here.local);
        Fill(_here.activeRun);
        Fill(_here.server);
        // What was in a run doesn't wait at the altar any more.
        _here.local.bossBlessingRewardsCarriedIntoRun = [2];
        // Both stand in the camp.
        _here.activeRun.runInProgress = false;
        _here.activeRun.progress.currentStage = _merged.activeRun.progress.currentStage = StageType.Camp;
        new SaveMerge(_here, _merged).IntoThere(keepsRunEnd: true);
        // What this keeps is part of the whole merge, too. Without it, these fields would read as
        // overwritten by the other device, and the test of the lists would ask for them.
        DeviceMerge.KeepSettings(_here.local, _merged.local);
        // The camp was set above by hand and not by the merge. It is taken back because
        // currentStage stands in the list of ProgressSave and so must read as untouched.
        _merged.activeRun.progress.currentStage = StageType.None;
    }

    public void Dispose() => _game.Dispose();

    /// <summary>The run keeps the other device's save away, and then its copy replaces that on the server.</summary>
    [Fact]
    public void All_that_was_won_comes_along_though_the_old_run_goes_on()
    {
        GameSaveData inRun = new();
        GainsMerge.Merge(_here, inRun);
        // Without separators, Split cuts at white space, line breaks included. An empty line in
        // this list would give an empty word that fits no field, and the test would fail.
        string[] known = OfOneDevice.Split((char[]?)null);
        // What stays empty in the whole merge as well is left out, since the other lists answer
        // for it. That leaves what only the whole merge brings: normalRunCount is filled in
        // _merged but empty in inRun, so it is found here. Names from local and server come
        // together, so one word in the list stands for a field of that name in either.
        string[] lost =
        [
            .. Untouched(inRun.local).Except(Untouched(_merged.local)),
            .. Untouched(inRun.server).Except(Untouched(_merged.server)),
        ];
        Assert.True(
            lost.ToHashSet().SetEquals(known),
            "These fields are lost while an old run goes on. Merge them in GainsMerge, or write them into the list "
                + $"above if that is right: {string.Join(' ', lost.Except(known))}\n"
                + $"These stand in that list, but are merged: {string.Join(' ', known.Except(lost))}"
        );
    }

    /// <summary>
    /// A new field gets a value from Fill. If no merge carries it over, it stays empty and is
    /// missing from its list, so this fails until it is merged or listed. A field that is merged by
    /// now, or is gone, fails as well until its name is taken out.
    /// </summary>
    [Fact]
    public void Of_each_field_somebody_has_said_whose_value_counts()
    {
        // An empty line ends a record, so there must be none within one. The fields are compared
        // record by record: deathCount has to stand under LocalData and under ServerAuthorityData.
        foreach (string record in FromOtherDevice.Split("\n\n").Append(CorrectedByServer))
        {
            // Lines with a # go first, so a block may begin with one: that of ProgressSave does.
            // The first word left is then the name of the type, and the others are its fields.
            string[] words =
            [
                .. record
                    .Split('\n')
                    .Where(static line => !line.StartsWith('#'))
                    .SelectMany(static line => line.Split(' ')),
            ];
            string[] lost =
            [
                .. new object[]
                {
                    _merged.local,
                    _merged.activeRun,
                    _merged.activeRun.progress,
                    _merged.activeRun.player,
                    _merged.activeRun.inventory,
                    _merged.server,
                }
                    .Where(merged => merged.GetType().Name == words[0])
                    .SelectMany(Untouched),
            ];
            // A name that fits none of the types above finds no fields. Stopping here is clearer
            // than the next message, which would call all of them merged, and a block with nothing
            // but a name would even pass there.
            Assert.NotEmpty(lost);
            Assert.True(
                lost.ToHashSet().SetEquals(words[1..]),
                $"Another device's save overwrites these fields of {words[0]}. Merge them where docs/copies.md says, "
                    + "or write them into the list above with the reason: "
                    + $"{string.Join(' ', lost.Except(words))}\n"
                    + $"These stand in that list, but are merged: {string.Join(' ', words[1..].Except(lost))}"
            );
        }
    }

    /// <summary>Some records are copied field by field, and a new field would be lost on the other device.</summary>
    [Fact]
    public void Records_come_along_with_all_their_fields()
    {
        (JsonObject Here, JsonObject Merged)[] saves =
        [
            (Write(_here.local), Write(_merged.local)),
            (Write(_here.activeRun.progress), Write(_merged.activeRun.progress)),
            (Write(_here.activeRun.player), Write(_merged.activeRun.player)),
        ];
        // An empty list is skipped, because there the other device's value counts, and the test
        // above sees to that. A filled one must equal its source in depth: if a copy leaves out a
        // field of a record, that field has its default there but the value from Fill here. Only
        // lists directly in these three records are looked at, and their first item decides
        // whether they hold records.
        string[] cut =
        [
            .. saves.SelectMany(static save =>
                save.Merged.Where(static field => field.Value is JsonArray { Count: > 0 } list && list[0] is JsonObject)
                    .Where(field => !JsonNode.DeepEquals(field.Value, save.Here[field.Key]))
                    .Select(static field => field.Key)
            ),
        ];
        Assert.Empty(cut);
    }

    /// <summary>The fields that still hold what the other device has brought: nothing.</summary>
    static IEnumerable<string> Untouched(object merged)
    {
        // Compared as JSON, lists and nested records count by what they hold and not by reference.
        // A field that WireJson doesn't write is not seen at all.
        JsonObject now = Write(merged),
            empty = Write(Activator.CreateInstance(merged.GetType())!);
        // A field that is null in both counts as untouched, since DeepEquals takes two nulls as
        // equal.
        return empty.Where(field => JsonNode.DeepEquals(field.Value, now[field.Key])).Select(static field => field.Key);
    }

    static JsonObject Write(object record) => JsonNode.Parse(new WireJson().Write(record)).AsObject();

    /// <summary>Gives each field another value than a new record has.</summary>
    static object Fill(object record)
    {
        // Only public fields are seen, no properties. A readonly one keeps its value and so reads
        // as untouched.
        foreach (FieldInfo field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
            if (!field.IsInitOnly)
                field.SetValue(record, Other(field.FieldType, field.GetValue(record)));
        // The caller has to store what comes back: a struct is boxed here, and its changes reach
        // the record that holds it only that way.
        return record;
    }

    /// <summary>
    /// Makes a value that differs from the usual one, by the kind of type. The usual value is null
    /// for an item of a new list or table, where one more item is difference enough.
    /// </summary>
    static object Other(Type type, object usual)
    {
        // An empty nullable arrives as null, so an int? becomes 1 and a bool? becomes true.
        type = Nullable.GetUnderlyingType(type) ?? type;
        // A string has no constructor without parameters, so it must not get as far as
        // CreateInstance below.
        if (type == typeof(string))
            return "x";
        // This has to come before the numbers, as bool is primitive, too: true would become 1 + 1
        // = 2, and that converts back to true.
        if (type == typeof(bool))
            return usual is not true;
        // An enum needs a second value, or First throws. Without a usual value it gives the first
        // one, which may be the default.
        if (type.IsEnum)
            return Enum.GetValues(type).Cast<object>().First(value => !value.Equals(usual));
        // One more than usual: 0 becomes 1, and -1 becomes 0. A default at the upper end of a
        // small type would make ChangeType throw.
        if (type.IsPrimitive)
            return Convert.ChangeType(Convert.ToDouble(usual ?? 0) + 1, type);
        if (type.IsArray)
        {
            // A missing array gets one item, and an existing one is changed in place at its usual
            // length. An empty one stays empty, so its field reads as untouched.
            Array items = (Array)usual ?? Array.CreateInstance(type.GetElementType(), 1);
            for (int i = 0; i < items.Length; i++)
                items.SetValue(Other(type.GetElementType(), items.GetValue(i)), i);
            return items;
        }
        // All other types need a constructor without parameters. The usual value is not used from
        // here on, as a new object takes its place.
        object made = Activator.CreateInstance(type);
        switch (made)
        {
            case IDictionary table:
                // The key is a string, so a table with other keys would throw here. The field must
                // be declared as the generic type itself, since the type of the values is read
                // from its arguments.
                table["x"] = Other(type.GenericTypeArguments[1], null);
                return table;
            case IList list:
                list.Add(Other(type.GenericTypeArguments[0], null));
                return list;
            default:
                // Records are filled down to their last level, so one that holds its own type,
                // directly or in a list, would never come to an end. A collection that is neither
                // table nor list, such as a HashSet, has no public fields and stays empty.
                return Fill(made);
        }
    }
}
