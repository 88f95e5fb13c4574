using System.Diagnostics.CodeAnalysis;

/// <summary>How hard a song is played.</summary>
public sealed class MoonCollectDifficulty : IChecked
{
    public const int MaxLevel = SongReward.Difficulties;

    public int level = 1;
    public string title = "";
    public MoonCollectRhythmChart? chart;

    /// <summary>Seconds after a blow in which the hero can't strike again.</summary>
    public float attackDurationSeconds = 0.42f;

    /// <exception cref="InvalidOperationException">No song can be played at this difficulty.</exception>
    public void ValidateOrThrow()
    {
        if (IsWhole)
            chart.ValidateOrThrow();
        if (FindMistake() is { } mistake)
            throw mistake.Exception;
    }

    /// <summary>Leaves out the chart's own mistakes: it is a content file of its own and checks itself.</summary>
    public void Check(ContentCheck check) => FindMistake()?.Tell(check);

    [MemberNotNullWhen(true, nameof(chart))]
    bool IsWhole => level is >= 1 and <= MaxLevel && chart is not null && !string.IsNullOrWhiteSpace(title);

    SongMistake? FindMistake()
    {
        if (!IsWhole)
            return new(
                $"A difficulty needs a chart, a title and a level from 1 to {MaxLevel}.",
                "달모으기 난이도/채보 연결 누락",
                chart is null ? nameof(chart)
                    : string.IsNullOrWhiteSpace(title) ? nameof(title)
                    : nameof(level)
            );
        if (!(attackDurationSeconds > 0 && float.IsFinite(attackDurationSeconds)))
            return new(
                "A blow must take some time.",
                "달모으기 난이도 공격 간격 설정 오류",
                nameof(attackDurationSeconds)
            );
        for (int i = 1; i < chart.notes.Length; i++)
            if (
                chart.TimeAtBeat(chart.notes[i].hitBeat) - chart.TimeAtBeat(chart.notes[i - 1].hitBeat)
                < attackDurationSeconds
            )
                return new(
                    $"\"{chart.notes[i]}\" lands before the hero has ended his blow at the foe before.",
                    $"난이도 {level}: {i}번 노트의 간격이 공격 회복 시간보다 짧습니다.",
                    nameof(chart)
                );
        return null;
    }
}
