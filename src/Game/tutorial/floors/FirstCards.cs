using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>
/// Begins the two lessons on karma cards at the right moment: one just before a player sees his first cards, and one
/// when they are gone. <see cref="KarmaLesson"/> says what the first teaches.
/// </summary>
static class FirstCards
{
    /// <summary>Its foes fill the gauge for the first time.</summary>
    public const RoomType Room = RoomType.Tutorial5;

    /// <summary>
    /// Key of a setting on this device, followed by the account, which is on between the two lessons. The save keeps
    /// only the first, so whoever quits in between would never hear the second. Without an account it counts for
    /// whoever plays: he was new and had none yet, or an older version has written it.
    /// </summary>
    const string PriceAhead = "karma_price_ahead";

    const float FallSeconds = 1,
        MostPressesSeconds = 1;

    /// <summary>Whether the player has still to hear what his first card costs.</summary>
    public static bool IsPriceAhead
    {
        get => Store.Has(OwnPriceAhead) || Store.Has(PriceAhead);
        private set
        {
            if (value)
                Store.SetInt(OwnPriceAhead, 1);
            else
            {
                Store.Delete(OwnPriceAhead);
                Store.Delete(PriceAhead);
            }
            Store.FlushSoon();
        }
    }

    static string OwnPriceAhead => PriceAhead + AuthRuntimeContext.Uid;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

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
            // Let the player see the last foe fall, and finish what he is doing then, such as breaking an urn, or
            // laying the blessing that was in it.
            yield return Wait.Seconds(FallSeconds);
            yield return Wait.While(static () => !Game.Own<RestingHands>().HaveRestedFor(0), MostPressesSeconds);
            yield return Lull.Co_Await();
        }
        TutorialManager lessons = TutorialManager.Instance;
        if (!KarmaChoices.CanAsk || !lessons.StartTutorialSequence(TutorialStepType.Karma))
            yield break;
        IsPriceAhead = true;
        // The cards come however the lesson ends.
        while (lessons.CurrentStep == TutorialStepType.Karma)
            yield return null;
    }

    public static void LookBack()
    {
        if (
            TutorialManager.Instance.StartTutorialSequence(
                TutorialStepType.AfterKarma,
                GameManager.Instance.ActivePlayer?.Object
            )
        )
            IsPriceAhead = false;
    }
}
