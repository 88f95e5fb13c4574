/// <summary>Finds what is wrong with a chart, for designers and before a song begins.</summary>
public sealed partial class MoonCollectRhythmChart
{
    /// <summary>
    /// The least time between two beats or landings. Each has a short sound, and more of them at once would need more
    /// sound sources than a song has.
    /// </summary>
    internal const double LeastGapSeconds = 0.12;

    /// <summary>How much longer a foe stays on its lane while it waits for the second strike.</summary>
    const int LongestWaitBeats = 2;

    /// <exception cref="InvalidOperationException">The chart can't be played.</exception>
    public void ValidateOrThrow()
    {
        // Only the first mistake is thrown, with its Error text. Beats or landings closer than
        // LeastGapSeconds don't stop a play: Check alone reports them.
        if (FindMistake() is { } mistake)
            throw mistake.Exception;
    }

    public void Check(ContentCheck check)
    {
        // The gaps are measured only in a chart without other mistakes, since the loops below
        // count on a song, finite beats and rising times. Unlike FindMistake, they report every
        // gap they find.
        if (FindMistake() is { } mistake)
            mistake.Tell(check);
        else
        {
            for (int i = 1; i < beatTimes.Length; i++)
                if (beatTimes[i] - beatTimes[i - 1] < LeastGapSeconds)
                    check.Mistake(
                        $"beat {i} comes less than {LeastGapSeconds} s after the one before",
                        nameof(beatTimes),
                        i
                    );
            // Hit beats can be fractions, so the gap is taken in seconds. With beats 0.4 s apart,
            // notes on beats 12 and 12.25 land 0.1 s apart and are reported.
            for (int i = 1; i < notes.Length; i++)
                if (TimeAtBeat(notes[i].hitBeat) - TimeAtBeat(notes[i - 1].hitBeat) < LeastGapSeconds)
                    check.Mistake(
                        $"\"{notes[i]}\" lands less than {LeastGapSeconds} s after the one before",
                        nameof(notes),
                        i
                    );
        }
    }

    /// <summary>
    /// Returns the first mistake, or null for a playable chart. The order of the steps matters:
    /// each relies on what the ones before have ruled out.
    /// </summary>
    SongMistake? FindMistake()
    {
        // With 8 travel beats at least 10 beat times are needed. A plain foe can then land from
        // beat 7 up to, but not on, beat 9.
        if (song is null || travelBeats < 2 || beatTimes.Length < travelBeats + 2)
            return new(
                "A chart needs a song, a way of at least 2 beats, and 2 beats more than that.",
                "달모으기 음원/박자 시간표/접근 박자 설정 누락",
                song is null ? nameof(song)
                    : travelBeats < 2 ? nameof(travelBeats)
                    : nameof(beatTimes)
            );
        double length = song.Seconds;
        // The range test is negated so that NaN fails it too. Equal times are refused because
        // BeatAtTime divides by the difference between neighbours.
        for (int i = 0; i < beatTimes.Length; i++)
            if (!(beatTimes[i] >= 0 && beatTimes[i] < length) || i > 0 && beatTimes[i] <= beatTimes[i - 1])
                return new(
                    $"Beat {i} must come after the one before, and within the song.",
                    "음원 범위 안의 오름차순 박자 시간표가 필요합니다.",
                    nameof(beatTimes),
                    i
                );
        if (notes.Length == 0)
            return new("There is no foe in this chart.", "달모으기 채보가 없습니다.", nameof(notes));
        // Every note is checked before any pair, because FindOverlap needs finite hit beats in
        // rising order.
        for (int i = 0; i < notes.Length; i++)
            if (MistakeOf(i) is { } mistake)
                return mistake;
        // The first search treats each foe as needing one strike. The second runs only where the
        // notes' own doubleHit counts; otherwise MoonCollectDoubleHitPattern tests the spacing
        // itself while choosing.
        return FindOverlap(
            travelBeats,
            HasSafeLaneSpacing,
            "comes within a cell of",
            "같은 통로의 몬스터 {0}/{1}가 추월하거나 한 칸 안으로 겹칩니다."
        ) ?? (authoredEnemyRoles ? FindWaitingOverlap() : null);
    }

    SongMistake? MistakeOf(int index)
    {
        MoonCollectNote note = notes[index];
        float second = FollowupBeat(index),
            last = note.doubleHit ? second : note.hitBeat;
        // From beat travelBeats - 1 on, no foe spawns before beat 0: with 8 travel beats, a plain
        // foe landing on 7 spawns on 0. At the other end, a foe is still there a beat after its
        // last strike, and that moment must come before the beat numbered beatTimes.Length.
        bool hasTimeToCome = float.IsFinite(note.hitBeat) && note.hitBeat >= travelBeats - 1,
            isAfterOther = index == 0 || note.hitBeat > notes[index - 1].hitBeat,
            endsWithinSong = last + 1 < beatTimes.Length,
            hasLane = note.direction is >= MoonCollectDirection.Up and <= MoonCollectDirection.Left;
        if (!hasTimeToCome || !isAfterOther || !endsWithinSong || !hasLane)
            return Wrong(
                $"must land after the foe before, from beat {travelBeats - 1} on and before the last beat",
                "채보는 소환 이후, 한 시각에 한 방향, 오름차순이어야 합니다."
            );
        if (note.doubleHit && note.fastApproach)
            return Wrong("can't be fast and need two strikes", "두 번 타격과 빠른 접근은 별개의 노트에 지정하세요.");
        // FollowupBeat reads 0 or less as half a beat after the first strike, so a negative value
        // has to be refused here. For a hit on beat 12, 0 gives 12.5 and 13 is the latest allowed.
        // A foe with one strike must leave the value at 0.
        bool isSecondRight = note.doubleHit
            ? note.followupBeat >= 0 && second > note.hitBeat && second <= note.hitBeat + 1
            : note.followupBeat == 0;
        return isSecondRight
            ? null
            : Wrong(
                "needs its second strike within a beat after the first",
                "후속 타격은 첫 타격 이후 한 박자 안의 실제 음원 시각이어야 합니다."
            );

        SongMistake Wrong(string text, string error) => new($"\"{note}\" {text}.", error, nameof(notes), index);
    }

    /// <summary>Finds a foe that walks into another one which waits for its second strike.</summary>
    SongMistake? FindWaitingOverlap()
    {
        bool[] waiting = Array.ConvertAll(notes, note => note.doubleHit);
        // A second strike comes at most a beat after the first, and the foe stays one beat more.
        // If it lands on 12 and is struck again on 13, it is gone on 14. With 8 travel beats, a
        // plain foe landing on 21 spawns just then, so a reach of 10 beats covers each pair that
        // can meet.
        return FindOverlap(
            travelBeats + LongestWaitBeats,
            (first, second) => MoonCollectDoubleHitPattern.HasSafeLaneSpacing(this, waiting, first, second),
            "finds a skeleton waiting in its way, or waits in that of",
            "스켈레톤 대기 중 {0}/{1} 통로가 겹칩니다."
        );
    }

    /// <param name="beats">Notes that are further apart than this never meet, so they aren't compared.</param>
    SongMistake? FindOverlap(float beats, Func<int, int, bool> isSafe, string text, string error)
    {
        // The inner loop stops at the first note out of reach, which is right only because the
        // notes are in rising order.
        for (int i = 0; i < notes.Length; i++)
        for (int later = i + 1; later < notes.Length && notes[later].hitBeat - notes[i].hitBeat <= beats; later++)
            if (notes[i].direction == notes[later].direction && !isSafe(i, later))
                return new(
                    $"\"{notes[later]}\" {text} \"{notes[i]}\" on the same lane.",
                    string.Format(error, i, later),
                    nameof(notes),
                    later
                );
        return null;
    }
}
