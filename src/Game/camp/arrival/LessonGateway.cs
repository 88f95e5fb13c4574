using System.Collections;
using Engine;

/// <summary>
/// From the first lessons into the camp, with a server or without: it hears of them, and of whoever has learnt them, as
/// soon as it answers.
/// </summary>
public sealed class LessonGateway(GameManager game)
{
    const float BreathSeconds = 0.4f,
        LongestCoverSeconds = 5;

    /// <summary>Through the last lift of the lessons.</summary>
    public void Leave()
    {
        game.onTransition = true;
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        game.Run(Co_Leave());
    }

    /// <summary>Under the cover that the last lesson has left.</summary>
    public IEnumerator Co_TutorialDoneGatewayThenCampEnter()
    {
        EnterCamp();
        yield break;
    }

    void EnterCamp()
    {
        game.LessonRecords.FinishFirst();
        game.LessonRecords.LeaveSchool();
        // His first hero is there too when he signs in elsewhere.
        SaveLoadDataManager.Instance.Copies.Want();
        game.RestartRun(CampHub.Lobby);
        TransitionCanvasManager.Instance.Uncover(TransitionType.Scroll);
    }

    /// <summary>
    /// The hero has fallen for the first time, and woken up in the camp. News can wait until he comes again.
    /// </summary>
    public IEnumerator Co_CampEntryAfterDeathTutorial()
    {
        while (!SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone)
            yield return null;
        yield return Wait.RealSeconds(BreathSeconds);
        game.Arrival.SuppressesGift = false;
        game.Arrival.SuppressesNotice = true;
        game.Arrival.Begin();
    }

    IEnumerator Co_Leave()
    {
        try
        {
            TransitionCanvasManager covers = TransitionCanvasManager.Instance;
            bool isCovered = false;
            covers.CoverForCampReturn(() => isCovered = true);
            yield return Wait.While(() => !isCovered, LongestCoverSeconds);
            if (!isCovered)
                covers.EnsureFadeCover();
            game.Arrival.SuppressesGift = true;
            EnterCamp();
        }
        finally
        {
            game.EndWayHome();
        }
    }
}
