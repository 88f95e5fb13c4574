/*
 * Loads saves with wrong or contradictory values and checks what the repair during loading makes
 * of them. Each case gives a file, a dotted path into the save and the JSON expected there. The
 * loaded save is written to text, the path is walked through that text, and a second repair must
 * then leave the text as it was. Another test saves a new game, starts again from the same disk
 * and checks that optional parts of a run are still null.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Xunit;

public sealed class RepairTests
{
    /// <summary>
    /// Members for the inside of activeRun, without outer braces, so that a case can add its own
    /// after them. They describe a run that survives the repair because its stage data has a room
    /// sequence. A run in progress without stage data loses its id instead. Karma points of 3 stay
    /// with this text and fall to 0 without it; an unreadable policy revision becomes
    /// "embedded-empty" with it, while without it the whole policy is reset to schema version 0.
    /// </summary>
    const string Run =
        "\"runInProgress\":true,\"runId\":\"r\",\"progress\":{\"currentStageData\":{\"roomSequence\":[10]}}";
    /// <summary>
    /// The closing brace is left out so that a case can add members before it. There is one card,
    /// so index 0 is the only valid choice: 1 becomes -1, and so does 0 when the selection was
    /// skipped. The karma level of 2 matters for the owed levels: of [3,0,2,3,-1], 0 and -1 are not
    /// levels, the second 3 is a duplicate and 2 already has this offer, which leaves [3].
    /// </summary>
    const string Offer = "{\"karmaLevel\":2,\"offerKey\":\"k\",\"cards\":[{\"positiveEffectId\":\"p\"}]";

    /// <summary>A save with one mistake, the place that must be right afterwards, and what stands there then.</summary>
    [Theory]
    [InlineData("""{"server":{"goldenKey":-1,"equipmentGachaPityTarget":0}}""", "server.goldenKey", "0")]
    [InlineData("""{"server":{"equipmentGachaPityTarget":0}}""", "server.equipmentGachaPityTarget", "90")]
    [InlineData("""{"server":{"astraAttackLevel":900}}""", "server.astraAttackLevel", "500")]
    [InlineData(
        """{"server":{"astraAcknowledgedMilestoneTotalLevel":-5}}""",
        "server.astraAcknowledgedMilestoneTotalLevel",
        "0"
    )]
    [InlineData(
        """{"server":{"highestNormalStageCleared":9,"classicModeUnlocked":false}}""",
        "server.classicModeUnlocked",
        "true"
    )]
    [InlineData("""{"server":{"highestGoldenGhoulCleared":6}}""", "server.goldenGhoulRewardLevel", "7")]
    [InlineData(
        """{"server":{"highestClassicChallengeCleared":3,"classicChallengeLevel":9}}""",
        "server.classicChallengeLevel",
        "4"
    )]
    [InlineData("""{"server":{"stardustLevel":0}}""", "server.stardustLevel", "1")]
    [InlineData("""{"server":{"stardustLevel":7}}""", "server.stardustLevel", "7")]
    [InlineData("""{"local":{"totalPlaySeconds":90}}""", "local.analyticsCumulativePlayTimeMs", "90000")]
    [InlineData("""{"local":{"hiddenMineGoldenPickaxe":0}}""", "local.hiddenMineGoldenPickaxe", "60")]
    [InlineData(
        """{"local":{"hiddenMineGoldenPickaxe":0,"hiddenMinePickaxeRegenTimer":3}}""",
        "local.hiddenMineGoldenPickaxe",
        "0"
    )]
    [InlineData("""{"server":{"unlockedBlessingItemIds":[1050,1003]}}""", "server.unlockedBlessingItemIds.0", "1001")]
    [InlineData(
        """{"activeRun":{"progress":{"pendingNormalRunCampBlessing":{"itemId":1001}"""
            + ""","pendingNormalRunCampBlessingBoardSize":5"""
            + ""","pendingNormalRunCampBlessingQueue":[{"itemId":1002}]}}}""",
        "activeRun.progress.pendingNormalRunCampBlessingQueue",
        "[]"
    )]
    [InlineData(
        """{"activeRun":{"progress":{"pendingNormalRunCampBlessing":{"itemId":1001}"""
            + ""","pendingNormalRunCampBlessingBoardSize":4}}}""",
        "activeRun.progress.pendingNormalRunCampBlessing.itemId",
        "1001"
    )]
    [InlineData(
        """{"activeRun":{"runSeed":-4,"karmaOfferSnapshots":[""" + Offer + ""","selectedIndex":1}]}}""",
        "activeRun.karmaOfferSnapshots.0.selectedIndex",
        "-1"
    )]
    [InlineData(
        """{"activeRun":{"karmaOfferSnapshots":[""" + Offer + ""","selectedIndex":0}]}}""",
        "activeRun.karmaOfferSnapshots.0.rewardBlessDelivered",
        "true"
    )]
    [InlineData(
        """{"activeRun":{"karmaOfferSnapshots":[""" + Offer + ""","selectedIndex":0,"selectionSkipped":true}]}}""",
        "activeRun.karmaOfferSnapshots.0.selectedIndex",
        "-1"
    )]
    [InlineData(
        """{"activeRun":{"owedKarmaChoiceLevels":[3,0,2,3,-1],"karmaOfferSnapshots":[""" + Offer + """}]}}""",
        "activeRun.owedKarmaChoiceLevels",
        "[3]"
    )]
    [InlineData(
        """{"activeRun":{"""
            + Run
            + ""","runContentPolicy":{"schemaVersion":1,"revision":" a ","disabledBlessItemIds":[9,3,9]}}}""",
        "activeRun.runContentPolicy.disabledBlessItemIds",
        "[3,9]"
    )]
    [InlineData(
        """{"activeRun":{""" + Run + ""","runContentPolicy":{"schemaVersion":1,"revision":"?"}}}""",
        "activeRun.runContentPolicy.revision",
        "\"embedded-empty\""
    )]
    [InlineData(
        """{"activeRun":{"runContentPolicy":{"schemaVersion":1,"revision":"?"}}}""",
        "activeRun.runContentPolicy.schemaVersion",
        "0"
    )]
    [InlineData(
        """{"activeRun":{"progress":{"gameMode":99,"currentStage":6,"linearStageState":{"stageType":0}}}}""",
        "activeRun.progress.linearStageState.stageType",
        "6"
    )]
    [InlineData("""{"activeRun":{"progress":{"gameMode":99}}}""", "activeRun.progress.gameMode", "0")]
    [InlineData(
        """{"activeRun":{"progress":{"classicRun":{"selectedStages":[11,11,11,11,11]"""
            + ""","currentGlobalFloorIndex":99}}}}""",
        "activeRun.progress.classicRun.currentGlobalFloorIndex",
        "39"
    )]
    [InlineData(
        """{"activeRun":{"progress":{"classicRun":{"chapterId":"x_2","selectedStages":[11,11]"""
            + ""","currentSegmentIndex":7}}}}""",
        "activeRun.progress.classicRun.currentSegmentIndex",
        "1"
    )]
    [InlineData(
        """{"activeRun":{"progress":{"pendingEventRefundKeyAmount":-3}}}""",
        "activeRun.progress.pendingEventRefundKeyAmount",
        "0"
    )]
    [InlineData(
        """{"server":{"achievementScore":23456,"achievementClaimStates":[{"achievementId":"a"}]}}""",
        "server.achievementNameplateTier",
        "9"
    )]
    [InlineData(
        """{"server":{"achievementClaimStates":[{"achievementId":"a"}]}}""",
        "server.achievementClaimStates",
        "[]"
    )]
    [InlineData(
        """{"server":{"campTutorialDone":true},"local":{"selectedPlayerType":13}}""",
        "local.selectedPlayerType",
        "0"
    )]
    [InlineData(
        """{"local":{"characterSkinSelections":[{"type":2,"selectedSkinIndex":1}"""
            + """,{"type":1},{"type":2,"selectedSkinIndex":3}]}}""",
        "local.characterSkinSelections",
        """[{"type":2,"selectedSkinIndex":3},{"type":1,"selectedSkinIndex":0}]"""
    )]
    [InlineData(
        """{"local":{"characterSupportLoadouts":[{"ownerType":1,"passiveSlot1Assigned":true,"passiveSlot1Type":2"""
            + ""","passiveSlot2Assigned":true,"passiveSlot2Type":2}]}}""",
        "local.characterSupportLoadouts.0.passiveSlot2Assigned",
        "false"
    )]
    [InlineData(
        """{"server":{"characterProgress":[{"type":1,"breakthroughLevel":4}]}}""",
        "server.characterProgress.1",
        """{"type":0,"isUnlocked":true,"breakthroughLevel":0,"unlockedSkinIndices":[0]}"""
    )]
    [InlineData("""{"activeRun":{"runInProgress":true,"runId":"r","runSeed":5}}""", "activeRun.runId", "\"\"")]
    [InlineData("""{"activeRun":{""" + Run + ""","runtimeKarmaPoints":3}}""", "activeRun.runtimeKarmaPoints", "3")]
    [InlineData("""{"activeRun":{"runtimeKarmaPoints":3}}""", "activeRun.runtimeKarmaPoints", "0")]
    [InlineData(
        """{"activeRun":{"progress":{"preparedSecretRoomType":300}}}""",
        "activeRun.progress.preparedSecretRoomType",
        "0"
    )]
    public void A_wrong_value_of_a_save_is_put_right_while_it_loads(string file, string place, string expected)
    {
        using SavedGame game = new SavedGame(file: file).Load();
        // Reading the written text, not the objects, checks the value in the form in which a save
        // holds it. Many expected values are derived from their neighbours: 90 seconds of play
        // give 90000 milliseconds, a golden ghoul cleared at 6 gives reward level 7, and a classic
        // floor index of 99 falls to 39 when five stages are selected.
        JsonNode? found = JsonNode.Parse(Text(game));
        // A part that parses as a number is a list index, any other a member name. So
        // "activeRun.karmaOfferSnapshots.0.selectedIndex" goes through the first snapshot. An
        // object member whose name is a number cannot be reached this way.
        foreach (string part in place.Split('.'))
            found = int.TryParse(part, out int index) ? found[index] : found[part];
        // The comparison is between JSON texts, so an expected string needs its own quotes and a
        // list must be written without spaces. A JSON null is a null node here and would throw, so
        // a case cannot expect null.
        Assert.Equal(expected, found.ToJsonString(JsonSerializerOptions.Default));

        // Taken before the second repair, which works on the same live object and would otherwise
        // change both sides of the comparison.
        string repaired = Text(game);
        // A repair must be stable: what one pass produced, the next must accept unchanged. True is
        // the answer even though nothing changes, so it does not report that something was
        // altered.
        Assert.True(SaveRepairs.Repair(game.Save.CurrentGameData));
        Assert.Equal(repaired, Text(game));
        // Wrong values are put right without logging an error, neither while loading nor in the
        // second pass.
        Assert.Empty(game.Log.Errors);
    }

    [Fact]
    public void What_was_absent_is_absent_again_after_a_restart()
    {
        using SavedGame game = new SavedGame().Load();
        // Saving and then waiting ensures that the second game reads a real file. Without one it
        // would start a new save, whose parts are null as well, and the test would prove nothing
        // about writing and reading.
        game.Save.SaveGame();
        game.Finish();
        using SavedGame next = new SavedGame(game.Disk).Load();
        ActiveRunData run = next.Save.ActiveRun;
        // Null means that the run has no such part. An empty object in its place, made by the
        // writer, the reader or the repair, would look like a route, a policy or a stage that
        // exists.
        Assert.Equal((null, null, null), (run.campaignRoute, run.runContentPolicy, run.progress.currentStageData));
        Assert.Equal(
            (null, null, null),
            (run.progress.classicRun, run.progress.pendingNormalRunCampBlessing, run.progress.campHubBingoPlacement)
        );
    }

    /// <summary>
    /// Both the search for a place and the comparison of the two repairs use this text, so they see
    /// just what the writer puts out.
    /// </summary>
    static string Text(SavedGame game) => new SaveText().Write(game.Save.CurrentGameData);
}
