using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>How a foe of a song looks and sounds.</summary>
public sealed class MoonCollectEnemyVisual : IChecked
{
    /// <summary>What designers read of a look that <see cref="ValidateOrThrow"/> refuses.</summary>
    internal const string Mistake =
        "A foe needs a template whose \"Sprite\" has the clips for its hop and its death, and the sound of its death.";

    /// <summary>The second of the song from which on foes may look like this.</summary>
    public float firstSpawnSeconds;

    /// <summary>Reserves the look for pairs, which come from both sides at once.</summary>
    public bool oppositeHit;

    /// <summary>Reserves the look for fast foes.</summary>
    public bool fastApproachOnly;

    /// <summary>The enemy whose "Sprite" is shown.</summary>
    public Template? prefab;

    /// <summary>The clips of that sprite for one hop and for its death.</summary>
    public string approach = "",
        death = "";
    public SoundClip? deathSound;

    public static MoonCollectDirection Opposite(MoonCollectDirection lane) =>
        (MoonCollectDirection)(((int)lane + 2) % 4);

    /// <summary>
    /// Whether to mirror a foe. All are drawn looking left, which is only wrong for those who come from the left.
    /// </summary>
    public static bool Flip(MoonCollectDirection lane) => lane == MoonCollectDirection.Left;

    /// <summary>
    /// Chooses the look of a plain foe. The looks take turns, note by note; each joins in from its
    /// <see cref="firstSpawnSeconds"/> on.
    /// </summary>
    public static MoonCollectEnemyVisual SelectForSpawn(
        MoonCollectEnemyVisual[] roster,
        int noteIndex,
        double spawnSeconds
    )
    {
        int count = 0;
        foreach (MoonCollectEnemyVisual look in roster)
            if (look.firstSpawnSeconds <= spawnSeconds)
                count++;
        if (count == 0)
            throw new InvalidOperationException("시작 시점에 등장할 달모으기 몬스터가 없습니다.");
        if (noteIndex >= 0)
        {
            int left = noteIndex % count;
            foreach (MoonCollectEnemyVisual look in roster)
                if (look.firstSpawnSeconds <= spawnSeconds && left-- == 0)
                    return look;
        }
        throw new InvalidOperationException("달모으기 몬스터 선택 실패");
    }

    /// <summary>Chooses the pairs of a play anew and notes them in its own chart.</summary>
    public static void ConfigureOppositeHits(
        MoonCollectRhythmChart chart,
        MoonCollectEnemyVisual[] roster,
        int level
    ) => _ = new SongRoles(chart, level, hasHearts: true, roster);

    /// <exception cref="InvalidOperationException">Something is missing.</exception>
    [MemberNotNull(nameof(prefab), nameof(deathSound))]
    public void ValidateOrThrow()
    {
        if (
            !(firstSpawnSeconds >= 0 && float.IsFinite(firstSpawnSeconds))
            || prefab is null
            || deathSound is null
            || !prefab.Has("Sprite")
            || prefab.Get<Sprite>() is not { } sprite
            || !HasClip(sprite, approach)
            || !HasClip(sprite, death)
        )
            throw new InvalidOperationException("달모으기 몬스터 외형/모션/처치 효과음 연결 누락: " + prefab?.Name);
    }

    public void Check(ContentCheck check)
    {
        try
        {
            ValidateOrThrow();
        }
        catch (InvalidOperationException)
        {
            check.Mistake(Mistake, nameof(prefab));
        }
    }

    internal static bool HasClip(Sprite sprite, string clip) =>
        sprite.picture?.Figure?.Build?.Clips.ContainsKey(clip) == true;
}
