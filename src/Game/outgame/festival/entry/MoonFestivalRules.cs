using Engine;

/// <summary>What a song pays, and what opens it.</summary>
public static class MoonFestivalRules
{
    /// <summary>The name of the server's event that pays for songs.</summary>
    public const string ResourceId = "moon_collect";
    public const int DifficultyCount = SongReward.Difficulties;

    /// <summary>The names of the difficulties, from difficulty 1 on.</summary>
    public static readonly IReadOnlyList<string> DifficultyKeys =
    [
        "UI_Difficulty_Easy",
        "UI_Difficulty_Normal",
        "UI_Difficulty_Hard",
        "UI_Difficulty_VeryHard",
        "UI_Difficulty_Chaos",
    ];

    /// <summary>The most coins that a song can bring at this difficulty.</summary>
    public static int CompletionReward(int difficulty, bool cleared) =>
        difficulty is < 1 or > DifficultyCount ? throw new ArgumentOutOfRangeException(nameof(difficulty))
        : cleared ? SongReward.Full(difficulty)
        : SongReward.Lost;

    public static string DifficultyName(int difficulty) => Game.Of<Texts>().Get(DifficultyKeys[difficulty - 1]);

    public static bool IsSongUnlocked(MoonCollectSongCharts song) =>
        ClearedStages.Now.CountIn(song.chapterId) > song.stageIndex;

    /// <summary>Tells in two lines which chapter and which stage open a song.</summary>
    public static string LockedSongText(MoonCollectSongCharts song) =>
        $"{Game.Of<Texts>().Format("UI_Sweep_Chapter_Format", song.chapterNumber)}\n"
        + $"{Game.Of<Texts>().Format("UI_ReqStageClear_Info", song.stageIndex + 1)}";

    /// <summary>
    /// Says that the first stage unlocks the festival. <see cref="MoonCollectSettings.Check"/> makes sure that it does.
    /// </summary>
    public static string UnlockText => Game.Of<Texts>().Format("UI_UnlockCondition_Info", 1);
}
