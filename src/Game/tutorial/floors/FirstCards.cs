using System.Collections;
using Engine;

/// <summary>
/// Begins the two lessons on karma cards at the right moment: one just before a player sees his first cards, and one
/// when they are gone. <see cref="KarmaLesson"/> says what the first teaches.
/// </summary>
static class FirstCards
{
    const float FallSeconds = 1,
        MostBusySeconds = 3;

    static bool AreKnown => SaveLoadDataManager.Instance.IsKarmaTutorialDone;

    /// <summary>Waits until a player who has never seen cards has won the fight, and then explains them.</summary>
    public static IEnumerator Co_Announce()
    {
        while (
            !AreKnown
            && GameManager.Instance.CurrentRoomPhase == GameManager.RoomPhase.Active
            && GameManager.Instance.CurrentRoom is { HasLivingEnemies: true }
        )
            yield return null;
        if (!AreKnown)
        {
            // Let the player see the last foe fall, and finish what he is doing then, such as breaking an urn.
            double since = Game.Current.Clock.RealTime;
            yield return Wait.Seconds(FallSeconds);
            yield return Wait.While(() => IsHeroBusy(since), MostBusySeconds);
            // What the hero did may have opened a screen, such as the board for a blessing that lay there.
            yield return Wait.While(static () => GameManager.Instance.onPopupOpen);
        }
        TutorialManager lessons = TutorialManager.Instance;
        if (!KarmaChoices.CanAsk || !lessons.StartTutorialSequence(TutorialStepType.Karma))
            yield break;
        // The cards come however the lesson ends.
        while (lessons.CurrentStep == TutorialStepType.Karma)
            yield return null;
    }

    public static void LookBack()
    {
        TutorialManager lessons = TutorialManager.Instance;
        if (!lessons.IsStepCompleted(TutorialStepType.AfterKarma))
            lessons.StartTutorialSequence(TutorialStepType.AfterKarma, GameManager.Instance.ActivePlayer?.Object);
    }

    static bool IsHeroBusy(double since) =>
        !Game.Own<RestingHands>().HaveRested(since)
        || GameManager.Instance.ActivePlayer is { thisController.IsOnErrand: true };
}
