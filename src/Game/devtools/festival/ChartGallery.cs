/*
 * Steps through every pairing of song and level with one running number. Show turns that number
 * into a song and a level, hands a new run to the picture, and writes the title and the strike
 * counts.
 */
using Engine;

/// <summary>Shows the charts of the festival one after the other, as they are played.</summary>
public sealed class ChartGallery : Tryout
{
    /// <summary>A song is as hard as its densest moment, which is this long.</summary>
    const double MomentSeconds = 4;

    public required Text title,
        numbers;
    public required ChartPicture chart;

    int _shown;

    protected override void Created() => On("next", Key.N, () => Show(_shown + 1));

    protected override void Started() => Show(0);

    void Show(int number)
    {
        MoonCollectSettings settings = MoonFesModeManager.RequireInstance().Settings;
        // Levels change fastest, and the remainder leads from the last chart back to the first. If
        // MaxLevel were 3, number 7 would give song 2 and level 2.
        _shown = number % (settings.songs.Length * MoonCollectDifficulty.MaxLevel);
        int song = _shown / MoonCollectDifficulty.MaxLevel,
            level = _shown % MoonCollectDifficulty.MaxLevel + 1;
        MoonCollectDifficulty difficulty = settings.GetSongDifficulty(song, level);
        MoonCollectRhythmRun run = chart.Song = settings.CreateRun(song, level);
        Texts texts = Game.Of<Texts>();
        title.WriteBy(() => $"{texts.Get(settings.songs[song].title)} · {level} {texts.Get(difficulty.title)}");
        double[] strikes =
        [
            .. Enumerable
                .Range(0, run.States.Length)
                .Where(note => !run.IsRecovery(note))
                .SelectMany(note => run.StrikesOf(note))
                .Select(strike => run.Chart.TimeAtBeat(strike.Beat)),
        ];
        // Tries only windows that begin at a strike, since the densest window can always be moved
        // to begin at one. The end is exclusive.
        numbers.Show(
            "festival.charts.numbers",
            strikes.Length,
            strikes.Max(from => strikes.Count(strike => strike >= from && strike < from + MomentSeconds))
        );
    }
}
