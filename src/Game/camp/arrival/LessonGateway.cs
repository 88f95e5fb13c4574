using System.Collections;
using Engine;

/// <summary>From the first lessons into the camp, with a server or without: it hears of them, and of whoever has learnt them, as soon as it answers.</summary>
public sealed class LessonGateway(GameManager game)
{
    const float BreathSeconds = 0.4f;

    /// <summary>Under the cover that the last lesson has left.</summary>
    public IEnumerator Co_TutorialDoneGatewayThenCampEnter()
    {
        game.LessonRecords.FinishFirst();
        game.RestartRun(CampHub.Lobby);
        TransitionCanvasManager.InstanceOrNone?.Uncover(TransitionType.Scroll);
        yield break;
    }

    /// <summary>The hero has fallen for the first time, and woken up in the camp. News can wait until he comes again.</summary>
    public IEnumerator Co_CampEntryAfterDeathTutorial()
    {
        while (SaveLoadDataManager.Instance is not { IsCampWakeUpTutorialDone: true }) yield return null;
        yield return Wait.RealSeconds(BreathSeconds);
        (game.Arrival.SuppressesGift, game.Arrival.SuppressesNotice) = (false, true);
        game.Arrival.Begin();
    }
}
