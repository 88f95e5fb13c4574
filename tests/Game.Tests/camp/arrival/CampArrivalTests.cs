using System.Collections;
using Engine;
using Xunit;
using Step = CampArrivalFlowManager.Step;

public sealed class CampArrivalTests
{
    [Fact]
    public void Steps_run_once_and_the_lowest_first()
    {
        using var driver = GameDriver.Start("1.Game");
        var queue = driver.Find<CampArrivalFlowManager>();
        driver.StepUntil(() => queue.IsIdle && !driver.Find<GameManager>().InGamePlayPauseCheck(), 10);
        List<string> ran = [];
        queue.Enqueue(Step.Notice, () => Say("notice"));
        queue.Enqueue(Step.Notice, () => Say("second notice"));
        queue.Enqueue(Step.ContentUnlock, () => Say("news"));
        queue.Enqueue(Step.DailyAttendance, static () => throw new InvalidOperationException("no gift"));
        queue.Enqueue(Step.LimitedPackage, null);
        driver.StepUntil(() => queue.IsIdle, 2);
        Assert.Equal(["news", "notice"], ran);
        Assert.Contains("DailyAttendance failed", Assert.Single(driver.Log.Errors), StringComparison.Ordinal);
        driver.Log.Errors.Clear();

        IEnumerator Say(string what)
        {
            ran.Add(what);
            yield return null;
            queue.Enqueue(what == "notice" ? Step.Notice : Step.ContentUnlock, () => Say("again"));
        }
    }
}
