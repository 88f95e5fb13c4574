using System.Collections;
using Engine;

/// <summary>
/// Leads from the first lessons into the camp, even while the server can't be reached. The server is told later that
/// they are done.
/// </summary>
public sealed class LessonGateway(GameManager game)
{
    const float BreathSeconds = 0.4f;

    /// <summary>Takes the hero through the last lift of the lessons.</summary>
    public void Leave()
    {
        game.Run(Co_TutorialDoneGatewayThenCampEnter());
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
    }

    public IEnumerator Co_TutorialDoneGatewayThenCampEnter() => game.Home.Co_Lead(Co_Arrive());

    /// <summary>
    /// For the arrival after the first defeat, which shows gifts but no notices, and nothing before the player has had
    /// the lesson on waking up.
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

    IEnumerator Co_Arrive()
    {
        game.Arrival.SuppressesGift = true;
        game.FirstLessons.Finish();
        FirstLessons.Stop();
        // From now on the player finds his first hero on other devices too.
        SaveLoadDataManager.Instance.Copies.Want();
        game.RestartRun(CampHub.Lobby);
        yield break;
    }
}
