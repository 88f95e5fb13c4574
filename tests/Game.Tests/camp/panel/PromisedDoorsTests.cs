using Engine;
using Xunit;

/// <summary>What a new player reads about doors of the camp that he hasn't got yet.</summary>
public sealed class PromisedDoorsTests
{
    const int Runs = 4;

    /// <summary>What stands behind the name of the place. Its number says how many more runs the door takes.</summary>
    static readonly IReadOnlyList<string> _promises =
    [
        ": opens when you return to the camp",
        ": opens after your next run",
        ": opens after 2 more runs",
        ": opens after 3 more runs",
        ": opens after 4 more runs",
    ];

    /// <summary>All that he could read, with the number of his run.</summary>
    readonly HashSet<(ItemUse Use, string Words, int Run)> _read = [];

    /// <summary>The run from which he came home to that door.</summary>
    readonly Dictionary<CampUnlock, int> _opened = [];

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void Each_opens_after_the_run_that_he_was_told(bool takesLessons, bool winsFirst)
    {
        using GameDriver driver = Newcomer.Wake(tellsNews: true);
        Game.Of<Texts>().Language = Texts.English;
        GameManager play = driver.Find<GameManager>();
        if (!takesLessons)
            play.SkipTutorialAndStartPrison();
        var newcomer = new Newcomer(driver, new(1));
        for (int run = 1; run <= Runs; run++)
        {
            ReadUntil(driver, newcomer, () => Whereabouts.IsInRun && !play.InGamePlayPauseCheck());
            if (winsFirst && run == 1)
                play.OnStageClear();
            else
            {
                // No server believes in floors that take no time.
                driver.Run(3);
                play.MoveToNextFloor();
                driver.StepUntil(() => !play.onTransition, 10);
                play.ActivePlayer.ForceKill();
            }
            ReadUntil(driver, newcomer, static () => Whereabouts.IsHome);
        }
        ReadUntil(driver, newcomer, static () => Whereabouts.IsInRun);
        Assert.Equal([CampUnlock.WakeUp, CampUnlock.FirstHero, CampUnlock.Astra], _opened.Keys);
        Assert.DoesNotContain(_read, one => !IsTrue(one.Use, one.Words, one.Run));
    }

    bool IsTrue(ItemUse use, string words, int run)
    {
        string place = Game.Of<Texts>().Of(use.place);
        int opened = _opened[use.door];
        // Astra names the seeds, too, until he has enough.
        return words == place
            ? opened <= run
            : words.Split(", with ")[0] == place + _promises.ElementAtOrDefault(opened - run);
    }

    void ReadUntil(GameDriver driver, Newcomer newcomer, Func<bool> happened) =>
        newcomer.Until(
            () =>
            {
                Read(driver);
                return happened();
            },
            240
        );

    void Read(GameDriver driver)
    {
        GameManager play = driver.Find<GameManager>();
        int run = driver.Find<SaveLoadDataManager>().Local.normalRunCount;
        if (Whereabouts.IsHome && play.CurrentRoom is { Type: RoomType.Lobby })
            foreach (CampDoor door in driver.FindAll<CampDoor>(alsoInactive: true))
                if (door is { when: CampUnlock.WakeUp or CampUnlock.FirstHero or CampUnlock.Astra, Object.IsOn: true })
                    _opened.TryAdd(door.when, run);
        // On the way from one place to the next he reads only what the run has ended with.
        if (play.onTransition && !driver.Find<TransitionCanvasManager>().IsResultPanelVisible())
            return;
        foreach (ItemUse use in driver.Content.All<ItemUse>())
            if (use is { mode: null, door: CampUnlock.WakeUp or CampUnlock.FirstHero or CampUnlock.Astra })
                _read.Add((use, use.Written, run));
    }
}
