using System.Globalization;
using OutGame.Backend;
using static CampaignProgressService;

namespace OutGame.Analytics;

/// <summary>How strong the player is and where he stands, as one look at the game shows it.</summary>
/// <param name="Slots">Null while nobody knows what he wears.</param>
sealed record RetentionReading(
    string? RunId,
    string? StageKey,
    string? HighestStageKey,
    long? AstraAtk,
    long? AstraHp,
    string CharacterId,
    long? CharacterRank,
    string Authority,
    List<RtLoadoutSlot>? Slots
)
{
    public const string LoadoutAuthority = RtAuthority.ClientObserved;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Changes with everything that is told of the player, but for which run he plays.</summary>
    public string Fingerprint =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{StageKey}|{HighestStageKey}|{AstraAtk}|{AstraHp}|{CharacterId}|{CharacterRank}|{Authority}|"
                + $"{string.Concat(Slots?.Select(static slot => $"{slot.Key}={slot.Fingerprint};") ?? [])}"
        );

    /// <summary>Null between two runs.</summary>
    public static string? CurrentRunId =>
        Save.ActiveRun is { runInProgress: true, runId: { Length: > 0 } run } ? run : null;

    /// <summary>The run that is played, or was played just now.</summary>
    public static string? NameOfRun => Save.ActiveRun.runId is { Length: > 0 } run ? run : null;

    public static long Floor => Save.CurrentFloorInStage;

    public static string? CurrentStageKey
    {
        get
        {
            if (Save.ActiveRun is not { runInProgress: true } run)
                return null;
            if (run.progress.gameMode != GameModeType.Normal)
                return Key(
                    NameOf(run.progress.gameMode),
                    run.progress.selectedEventModeLevel,
                    run.progress.currentStageIndex
                );
            if (run.campaignRoute is { IsValid: true } route)
                return Key(route.chapterId, NameOf(route.difficulty), route.stageIndex);
            return Key(
                Chapter1Id,
                AnalyticsStageEventCatalog.NormalDifficulty,
                run.normalStageIndex >= 0 ? run.normalStageIndex : run.progress.currentStageIndex
            );
        }
    }

    /// <summary>How much the boss in this room has left, from 0 to 100; null without one.</summary>
    public static long? BossRemainingPct
    {
        get
        {
            foreach (Enemy enemy in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
                if (enemy is EnemyBoss { IsAlive: true, IsDie: false, HealthSystem: var health })
                    return double.IsFinite(health.HealthRatio)
                        ? (long)Math.Round(Math.Clamp(health.HealthRatio, 0, 1) * 100)
                        : null;
            return null;
        }
    }

    /// <summary>Null while there is no save to look at.</summary>
    public static RetentionReading? Read(string ownerUid)
    {
        if (!Save.IsInitialized)
            return null;
        PlayerType hero = Save.GetSavedPlayerType();
        return new(
            CurrentRunId,
            CurrentStageKey,
            HighestKey(),
            Save.Server.astraAttackLevel,
            Save.Server.astraHpLevel,
            NameOf(hero),
            Save.Server.characterProgress.Find(progress => progress.type == hero)?.breakthroughLevel,
            DurableOutboundQueue.HasPendingAstraUpgradeForUid(ownerUid)
                ? RtAuthority.LocalPending
                : RtAuthority.ServerSnapshot,
            Worn()
        );
    }

    static string? HighestKey()
    {
        foreach (string chapter in (ReadOnlySpan<string>)[Chapter2Id, Chapter1Id])
            if (
                TryGetTrack(chapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
                && track.highestClearedStageIndex >= 0
            )
                return Key(chapter, AnalyticsStageEventCatalog.NormalDifficulty, track.highestClearedStageIndex);
        return Save.Server.highestNormalStageCleared >= 0
            ? Key(Chapter1Id, AnalyticsStageEventCatalog.NormalDifficulty, Save.Server.highestNormalStageCleared)
            : null;
    }

    static List<RtLoadoutSlot>? Worn()
    {
        EquipmentManager equipment = EquipmentManager.Instance;
        if (equipment.InitialEquipmentSyncTask is not { IsCompleted: true })
            return null;
        var slots = new List<RtLoadoutSlot>();
        foreach (EquipmentType place in Enum.GetValues<EquipmentType>())
        {
            int level = equipment.GetEquipmentSlotLevel(place);
            slots.Add(
                equipment.EquippedItems.TryGetValue(place, out EquipmentInstance? piece)
                    ? new(
                        RtItemKind.Equipment,
                        NameOf(place),
                        itemId: Number(piece.Data.itemID),
                        rarity: NameOf(piece.CurrentRarity),
                        level: level,
                        subLevel: piece.EnhancementLevel,
                        equipped: true
                    )
                    : RtLoadoutSlot.Empty(RtItemKind.Equipment, NameOf(place), level)
            );
        }
        StoneManager stones = StoneManager.Instance;
        for (int place = 0; place < StoneManager.EquipSlotCount; place++)
            if (stones.IsEquipSlotUnlocked(place))
                slots.Add(
                    stones.GetEquipped(place) is { } stone
                        ? new(
                            RtItemKind.Stone,
                            $"stone_{place}",
                            itemId: Number(stone.Data.itemID),
                            rarity: NameOf(stone.CurrentRarity),
                            level: null,
                            subLevel: stone.RerollCount,
                            equipped: true
                        )
                        : RtLoadoutSlot.Empty(RtItemKind.Stone, $"stone_{place}", level: null)
                );
        return slots;
    }

    static string Key(string first, object second, int third) =>
        string.Create(CultureInfo.InvariantCulture, $"{first}:{second}:{third}");

    static string Number(int id) => id.ToString(CultureInfo.InvariantCulture);

    static string NameOf<T>(T value)
        where T : struct, Enum => value.ToString().ToLowerInvariant();
}
