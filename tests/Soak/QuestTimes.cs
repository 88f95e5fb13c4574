using System.Text.Json;
using Engine;

/// <summary>
/// What the quests of the day cost: the longest of their first steps, with the picture, and what a second leaves behind
/// once they are open.
/// </summary>
static class QuestTimes
{
    [Trial(
        "--quest-times",
        "measures how long the quests of the day keep the game waiting when they are first opened, and what they "
            + "leave behind while they lie there"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Task read = driver.Find<DailyQuestManager>().SyncAsync();
        driver.StepUntil(() => read.IsCompleted, maxSeconds: 20);
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double open = shown.Run(first: driver.Find<PopupCanvasManager>().OpenQuestPopup);
        long atRest = shown.BytesASecond();
        int quests = driver.Find<DailyQuestManager>().SelectedQuests.Count;
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    quests,
                    openMilliseconds = open,
                    bytesASecondAtRest = atRest,
                }
            )
        );
        return quests > 0 && open < 30 && atRest == 0 ? 0 : 1;
    }
}
