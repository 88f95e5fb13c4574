using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>How a foe of a song looks and sounds.</summary>
public sealed class MoonCollectEnemyVisual : IChecked
{
    const int FirstPairLevel = 3;

    /// <summary>Seconds of the song before which nobody looks like this.</summary>
    public float firstSpawnSeconds;

    /// <summary>Only foes that come from both sides look like this.</summary>
    public bool oppositeHit;

    /// <summary>Only quick foes look like this.</summary>
    public bool fastApproachOnly;

    /// <summary>The thing whose "Sprite" is shown.</summary>
    public Template? prefab;

    /// <summary>Clips of that sprite: one hop, and the end.</summary>
    public string approach = "",
        death = "";
    public SoundClip? deathSound;

    public static MoonCollectDirection Opposite(MoonCollectDirection lane) =>
        (MoonCollectDirection)(((int)lane + 2) % 4);

    /// <summary>Figures are drawn looking left, which is to the hero everywhere but on the left lane.</summary>
    public static bool Flip(MoonCollectDirection lane) => lane == MoonCollectDirection.Left;

    /// <summary>The looks take turns, note by note; later ones join in when their time has come.</summary>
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

    /// <summary>
    /// Lets some foes of a play's own chart come from both sides, wherever the other lane is free for them.
    /// </summary>
    public static void ConfigureOppositeHits(MoonCollectRhythmChart chart, MoonCollectEnemyVisual[] roster, int level)
    {
        MoonCollectNote[] notes = chart.notes;
        for (int i = 0; i < notes.Length; i++)
            notes[i].oppositeHit = false;
        if (level < FirstPairLevel)
            return;
        int[] hearts = MoonCollectRhythmRun.FindRecoveryNotes(chart);
        bool[] waiting = MoonCollectDoubleHitPattern.Build(chart, level, hearts is [int first, ..] ? first : -1);
        for (int i = 0; i < notes.Length; i++)
            if (!hearts.Contains(i) && !waiting[i] && !notes[i].fastApproach && roster[i % roster.Length].oppositeHit)
                notes[i].oppositeHit = FitsBothLanes(chart, waiting, i);
        ThinOut(notes);
    }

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
        catch (InvalidOperationException problem)
        {
            check.Mistake(problem.Message, nameof(prefab));
        }
    }

    internal static bool HasClip(Sprite sprite, string clip) =>
        sprite.picture?.Figure?.Build?.Clips.ContainsKey(clip) == true;

    /// <summary>
    /// Whether the other lane is free, too. Of a foe that comes from both sides itself, its own side is enough: the
    /// other one meets this foe in the same way.
    /// </summary>
    static bool FitsBothLanes(MoonCollectRhythmChart chart, bool[] waiting, int note)
    {
        MoonCollectNote[] notes = chart.notes;
        MoonCollectDirection own = notes[note].direction;
        double hit = chart.TimeAtBeat(notes[note].hitBeat);
        notes[note].direction = Opposite(own);
        try
        {
            for (int other = 0; other < notes.Length; other++)
            {
                if (other == note)
                    continue;
                if (Math.Abs(hit - chart.TimeAtBeat(notes[other].hitBeat)) < MoonCollectRhythmChart.LeastGapSeconds)
                    return false;
                if (
                    waiting[other]
                    && Math.Abs(hit - chart.TimeAtBeat(chart.FollowupBeat(other)))
                        < MoonCollectRhythmChart.LeastGapSeconds
                )
                    return false;
                if (!MoonCollectDoubleHitPattern.HasSafeLaneSpacing(chart, waiting, note, other))
                    return false;
            }
            return true;
        }
        finally
        {
            notes[note].direction = own;
        }
    }

    /// <summary>Keeps seven of ten foes that come from both sides, spread evenly over the song.</summary>
    static void ThinOut(MoonCollectNote[] notes)
    {
        int all = notes.Count(note => note.oppositeHit),
            keep = (all * 7 + 5) / 10;
        for (int i = 0, at = 0; i < notes.Length; i++)
        {
            if (!notes[i].oppositeHit)
                continue;
            notes[i].oppositeHit = (at + 1) * keep / all > at * keep / all;
            at++;
        }
    }
}
