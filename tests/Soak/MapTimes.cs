/*
 * Signs in, cuts the line, writes a far advanced campaign into the save and then walks through the
 * map: open it, change the stage, show the list, scroll it. ShownGame gives the time of a step and
 * the bytes of a second. The camp is measured before the map is made, because it is the yardstick
 * for what the map may leave behind later.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the map costs with all 150 stages open: the longest of its first steps with the picture, its list, scrolling
/// from end to end, and what it leaves behind at rest.
/// </summary>
static class MapTimes
{
    [Trial(
        "--map-times",
        "measures how long the map with all stages open keeps the game waiting when it is first opened, listed and "
            + "scrolled, and what it leaves behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        // The save is changed only once the room stands and nothing pauses the game.
        driver.StepUntil(
            () => game is { CurrentRoom: not null, onTransition: false } && !game.InGamePlayPauseCheck(),
            60
        );
        // Nobody tells the server of it, and it must not tell of itself.
        driver.Server.IsCut = true;
        Fill(driver.Find<SaveLoadDataManager>());
        var shown = new ShownGame(driver);
        shown.Run(5);
        shown.Visit<SettingsPopupUI>();
        // Whatever the camp itself leaves behind in a second is granted to the map and its list as
        // well.
        long camp = shown.BytesASecond();
        // For him the gate makes the map together with the camp, under its cover.
        CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
        map.Prepare();
        // Lets the work that Prepare has caused pass by, so that it isn't counted as part of the
        // opening.
        shown.Run();
        double opening = shown.Run(first: () =>
            driver.Find<PopupCanvasManager>().OpenCampaignStageSelectionPopup(static (_, _) => { })
        );
        shown.Run(3);
        // Chapter and difficulty are set before the rest is measured, and the list further down is
        // opened from this same place.
        map.chapterLeftButton.Press();
        map.SelectDifficulty(CampaignDifficulty.Normal);
        shown.Run(3);
        long rest = shown.BytesASecond();
        double another = shown.Run(first: () => map.stageLeftButton.Press());
        // The list is opened and scrolled in two runs, so each has its own longest step. The
        // scroll goes to the last row in 1.5 seconds and fits into its run of 2.
        double list = shown.Run(first: () => map.listButton.Press()),
            scroll = shown.Run(2, () => map.list.stages.GoTo(map.list.stages.Count - 1, 1.5f));
        long listed = shown.BytesASecond();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = opening,
                    anotherStageMilliseconds = another,
                    listMilliseconds = list,
                    scrollMilliseconds = scroll,
                    rows = map.list.stages.Count,
                    bytesASecondOfCamp = camp,
                    bytesASecondAtRest = rest,
                    bytesASecondOfList = listed,
                }
            )
        );
        // Exactly 100 rows must be listed, or the times would belong to another list. Opening and
        // listing have 30 milliseconds, scrolling has 16; the step to another stage is reported
        // without a limit.
        return
            map.list.stages.Count == 100 && opening < 30 && list < 30 && scroll < 16 && rest <= camp && listed <= camp
            ? 0
            : 1;

        // Must come after the line is cut. LateGame fills the save first, and then the run is
        // closed and the campaign replaced, so the other order would lose what is set here.
        static void Fill(SaveLoadDataManager save)
        {
            LateGame.Fill(save);
            (save.ActiveRun.runInProgress, save.ActiveRun.runId) = (false, "");
            // The name stands for the very object now in the save, so what is added below needs no
            // writing back.
            CampaignProgressData all = save.Server.campaignProgress = new() { legacyMigrationCompleted = true };
            save.Server.highestNormalStageCleared = 49;
            foreach (
                (string chapter, int stages) in new[]
                {
                    (CampaignProgressService.Chapter1Id, 50),
                    (CampaignProgressService.Chapter2Id, 25),
                }
            )
            foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
            {
                // The index counts from zero: 50 stages give 49 as the highest cleared, 25 give
                // 24.
                all.tracks.Add(
                    new()
                    {
                        chapterId = chapter,
                        difficulty = difficulty,
                        unlocked = true,
                        highestClearedStageIndex = stages - 1,
                    }
                );
                // Stars go round as 1, 2, 3, and the mask has as many low bits set as there are
                // stars. Stage 0 gets 2 - 1 = 1, stage 1 gets 4 - 1 = 3, stage 2 gets 8 - 1 = 7,
                // and stage 3 begins again with 1.
                for (int stage = 0; stage < stages; stage++)
                    all.stageStates.Add(
                        new()
                        {
                            chapterId = chapter,
                            difficulty = difficulty,
                            stageIndex = stage,
                            maxStars = 1 + stage % 3,
                            completedObjectiveMask = (2 << stage % 3) - 1,
                        }
                    );
            }
        }
    }
}
