/// <summary>What a chart must be like to be played.</summary>
public sealed partial class MoonCollectRhythmChart
{
    /// <summary>The least time between two cues. Nearer ones would need more voices than a play has.</summary>
    internal const double LeastGapSeconds = 0.12;

    /// <summary>How much longer a foe stays on its lane while it waits for the second strike.</summary>
    const int LongestWaitBeats = 2;

    /// <exception cref="InvalidOperationException">The chart can't be played.</exception>
    public void ValidateOrThrow()
    {
        if (FindMistake() is { } mistake)
            throw new InvalidOperationException(mistake.Text);
    }

    public void Check(ContentCheck check)
    {
        if (FindMistake() is { } mistake)
            check.Mistake(mistake.Text, mistake.Field, mistake.Index);
        else
        {
            for (int i = 1; i < beatTimes.Length; i++)
                if (beatTimes[i] - beatTimes[i - 1] < LeastGapSeconds)
                    check.Mistake(
                        $"beat {i} comes less than {LeastGapSeconds} s after the one before",
                        nameof(beatTimes),
                        i
                    );
            for (int i = 1; i < notes.Length; i++)
                if (TimeAtBeat(notes[i].hitBeat) - TimeAtBeat(notes[i - 1].hitBeat) < LeastGapSeconds)
                    check.Mistake(
                        $"\"{notes[i]}\" lands less than {LeastGapSeconds} s after the one before",
                        nameof(notes),
                        i
                    );
        }
    }

    (string Text, string Field, int? Index)? FindMistake()
    {
        if (song is null || travelBeats < 2 || beatTimes.Length < travelBeats + 2)
            return (
                "달모으기 음원/박자 시간표/접근 박자 설정 누락",
                song is null ? nameof(song)
                : travelBeats < 2 ? nameof(travelBeats)
                : nameof(beatTimes),
                null
            );
        double length = song.Seconds;
        for (int i = 0; i < beatTimes.Length; i++)
            if (!(beatTimes[i] >= 0 && beatTimes[i] < length) || i > 0 && beatTimes[i] <= beatTimes[i - 1])
                return ("음원 범위 안의 오름차순 박자 시간표가 필요합니다.", nameof(beatTimes), i);
        if (notes.Length == 0)
            return ("달모으기 채보가 없습니다.", nameof(notes), null);
        for (int i = 0; i < notes.Length; i++)
            if (MistakeOf(i) is { } text)
                return (text, nameof(notes), i);
        return FindOverlap(
            travelBeats,
            HasSafeLaneSpacing,
            "같은 통로의 몬스터 {0}/{1}가 추월하거나 한 칸 안으로 겹칩니다."
        ) ?? (authoredEnemyRoles ? FindWaitingOverlap() : null);
    }

    string? MistakeOf(int index)
    {
        MoonCollectNote note = notes[index];
        float last = note.doubleHit ? FollowupBeat(index) : note.hitBeat;
        if (
            !float.IsFinite(note.hitBeat)
            || note.hitBeat < travelBeats - 1
            || index > 0 && note.hitBeat <= notes[index - 1].hitBeat
            || !(last + 1 < beatTimes.Length)
            || note.direction is < MoonCollectDirection.Up or > MoonCollectDirection.Left
        )
            return "채보는 소환 이후, 한 시각에 한 방향, 오름차순이어야 합니다.";
        if (note.doubleHit && note.fastApproach)
            return "두 번 타격과 빠른 접근은 별개의 노트에 지정하세요.";
        bool isRight =
            float.IsFinite(note.followupBeat)
            && note.followupBeat >= 0
            && (
                note.doubleHit
                    ? FollowupBeat(index) > note.hitBeat && FollowupBeat(index) <= note.hitBeat + 1
                    : note.followupBeat == 0
            );
        return isRight ? null : "후속 타격은 첫 타격 이후 한 박자 안의 실제 음원 시각이어야 합니다.";
    }

    (string, string, int?)? FindWaitingOverlap()
    {
        bool[] waiting = Array.ConvertAll(notes, note => note.doubleHit);
        return FindOverlap(
            travelBeats + LongestWaitBeats,
            (first, second) => MoonCollectDoubleHitPattern.HasSafeLaneSpacing(this, waiting, first, second),
            "스켈레톤 대기 중 {0}/{1} 통로가 겹칩니다."
        );
    }

    (string, string, int?)? FindOverlap(float beats, Func<int, int, bool> isSafe, string text)
    {
        for (int i = 0; i < notes.Length; i++)
        for (int later = i + 1; later < notes.Length && notes[later].hitBeat - notes[i].hitBeat <= beats; later++)
            if (notes[i].direction == notes[later].direction && !isSafe(i, later))
                return (string.Format(text, i, later), nameof(notes), later);
        return null;
    }
}
