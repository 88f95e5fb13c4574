using System.Buffers;
using System.Collections.Frozen;
using System.Security.Cryptography;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

/// <summary>
/// A short text that changes with any value of a record. It is the same in all versions of the game: a field that a
/// later one has added counts only once it holds something.
/// </summary>
public static class Fingerprint
{
    /// <summary>
    /// The fields that count even while they are empty, since they did so in the first version. Nothing is ever added.
    /// </summary>
    const string FirstFields = """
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
        """;

    static readonly FrozenSet<string> _first = FirstFields.Split((char[]?)null).ToFrozenSet();

    public static string Of(object record)
    {
        JsonNode values = JsonNode.Parse(new WireJson().Write(record))!; // A record is never written as null.
        LeaveOutUnused(values);
        var text = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(text, new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping }))
            values.WriteTo(writer);
        return Convert.ToHexStringLower(SHA256.HashData(text.WrittenSpan).AsSpan(0, 8));
    }

    static void LeaveOutUnused(JsonNode? value)
    {
        if (value is JsonArray list)
            foreach (JsonNode? one in list)
                LeaveOutUnused(one);
        if (value is not JsonObject record)
            return;
        foreach ((string name, JsonNode? field) in record.ToArray())
            if (!_first.Contains(name) && IsEmpty(field))
                record.Remove(name);
            else
                LeaveOutUnused(field);
    }

    static bool IsEmpty(JsonNode? value) =>
        value switch
        {
            JsonObject record => record.All(static field => IsEmpty(field.Value)),
            JsonArray list => list.All(IsEmpty),
            _ => value?.ToJsonString() is null or "0" or "false" or "\"\"",
        };
}
