using System.Globalization;
using Engine;

/// <summary>A season of the raid: its boss and map, how hard it can be, and what every hero brings along.</summary>
[Folder("modes/raids")]
public sealed class BorderBlockadeSeasonConfig : ContentRecord, IChecked
{
    const string ConfigIdPrefix = "border_blockade_season_";

    /// <summary>The server names the running season by this.</summary>
    public string configId = ConfigIdPrefix + "1";
    public BorderBlockadeSeasonPresentation? presentation;

    /// <summary>The boss's health before the difficulty multiplies it. The server judges scores by this.</summary>
    public int bossHealth = 1;

    /// <summary>Nothing reads it: each raid is fought at the border.</summary>
    public StageType stageType = StageType.BorderBlockade;
    public Template? mapPrefab;

    /// <summary>How long a raid without a party lasts.</summary>
    public int battleDurationSeconds = 120;

    /// <summary>A plank of the bridge to the boss.</summary>
    public Template? disappearBridgePrefab;
    public List<BorderBlockadeDifficultyConfig> difficulties = [];
    public List<BorderBlockadeBlessEntry> fixedBlessEntries = [];

    /// <summary>
    /// Used when <see cref="fixedBlessEntries"/> holds no blessing. Their tags follow from their effects.
    /// </summary>
    public List<Bless> fixedBlessings = [];
    public List<KarmaCardEffect> fixedKarmaEffects = [];

    /// <summary>The boss has more health than an int holds.</summary>
    public bool UsesExtendedBossHealth => SupportsExtendedCombat(configId);
    public int MaxDifficulty => MaxDifficultyOf(configId);

    /// <summary>From the second season on.</summary>
    public static bool SupportsExtendedCombat(string? id) =>
        id is not null
        && id.StartsWith(ConfigIdPrefix, StringComparison.Ordinal)
        && int.TryParse(
            id.AsSpan(ConfigIdPrefix.Length),
            NumberStyles.None,
            CultureInfo.InvariantCulture,
            out int season
        )
        && season > 1;

    /// <summary>The highest difficulty of a season, even of one that has no file here.</summary>
    public static int MaxDifficultyOf(string id) =>
        (int)(SupportsExtendedCombat(id) ? BorderBlockadeDifficulty.Nightmare : BorderBlockadeDifficulty.Chaos);

    public BorderBlockadeDifficultyConfig? GetDifficulty(BorderBlockadeDifficulty difficulty) =>
        difficulty <= 0 || (int)difficulty > MaxDifficulty
            ? null
            : difficulties.Find(one => one.difficulty == difficulty);

    public RoomPrefabEntry ResolveRoomEntry(RoomDatabase database)
    {
        if (database.allRooms.Length == 0)
            throw new InvalidOperationException($"[BorderBlockade] {configId}: there are no rooms.");
        if (mapPrefab is null)
            return database.allRooms[0];
        return Array.Find(database.allRooms, room =>
            room.prefab == mapPrefab && room.roomType == RoomType.BorderBlockade
        )
            ?? throw new InvalidOperationException(
                $"[BorderBlockade] {configId}: {mapPrefab.Name} is no room of the raid."
            );
    }

    public List<BorderBlockadeBlessEntry> ResolveBlessEntries()
    {
        List<BorderBlockadeBlessEntry> named = fixedBlessEntries.FindAll(entry => entry.bless is not null);
        return named.Count > 0
            ? named
            : fixedBlessings.ConvertAll(bless => new BorderBlockadeBlessEntry
            {
                bless = bless,
                fixedTag = DefaultTag(bless),
            });
    }

    public void Check(ContentCheck check)
    {
        check.That(!string.IsNullOrWhiteSpace(configId), configId);
        check.That(battleDurationSeconds > 0, battleDurationSeconds);
        check.That(bossHealth > 0, bossHealth);
        if (disappearBridgePrefab?.Get<SecretFloorTile>() is null)
            check.Mistake("the bridge to the boss needs planks that can fall", nameof(disappearBridgePrefab));
        HashSet<BorderBlockadeDifficulty> known = [];
        for (int i = 0; i < difficulties.Count; i++)
            if (!known.Add(difficulties[i].difficulty))
                check.Mistake($"{difficulties[i].difficulty} stands here twice", nameof(difficulties), i);
        for (var difficulty = BorderBlockadeDifficulty.Easy; (int)difficulty <= MaxDifficulty; difficulty++)
            if (!known.Contains(difficulty))
                check.Warn($"{configId} can't be played at {difficulty}", nameof(difficulties));
    }

    static BlessTag DefaultTag(Bless bless) =>
        bless
            .buffEffect.possibleConditions.Find(condition =>
                condition.possibleTag is not (BlessTag.Oblivion or BlessTag.Joker)
            )
            ?.possibleTag
        ?? BlessTag.Power;
}

public sealed class BorderBlockadeDifficultyConfig
{
    public BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy;
    public float bossHpMultiplier = 1;
    public float bossAttackMultiplier = 1;
    public int recommendedPower;
}

/// <summary>A blessing of the raid, and the tag that it has there.</summary>
public sealed class BorderBlockadeBlessEntry
{
    public Bless? bless;
    public BlessTag fixedTag;
}
