using System.Collections;
using Engine;
using OutGame.Backend;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Each karma level owes the hero one choice. They are shown one after the other, the lowest level first, as soon as
/// play allows it; what is still owed when the game closes comes back with the run.
/// </summary>
public sealed class KarmaChoices(KarmaManager karma)
{
    internal const int CardsOnAPage = 3;
    const float BannerSeconds = 3.5f,
        SecondsToTryAgain = 0.5f,
        FallSeconds = 1,
        MostBusySeconds = 3;

    Routine? _asking;
    KarmaOfferSnapshotData? _shown;

    /// <summary>The cards lie before the player.</summary>
    public bool IsAsking => _shown is not null;

    /// <summary>A level was reached, and its card isn't taken yet.</summary>
    public bool IsOwed => Next is not null;

    /// <summary>
    /// False under a cover, between rooms, and for a hero who has fallen. Fights don't matter: the cards stop them.
    /// </summary>
    public static bool CanAsk =>
        !TransitionCanvasManager.Instance.IsCovered
        && !GameManager.Instance.onTransition
        && GameManager.Instance.CurrentState is (GameManager.GameState.InRun or GameManager.GameState.Tutorial)
        && GameManager.Instance.ActivePlayer is not { CurrentHp: < 1 }
        && !IsAtLastBoss
        && !IsNameless;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Owe(int level)
    {
        if (IsAtLastBoss)
            return;
        // A run of an earlier version first gets the session that it still lacks.
        if (Save.ActiveRun.runInProgress)
            Save.EnsureClientRunSessionForNormalRun((int)GameManager.Instance.currentPlayerType, "karma-offer");
        List<int> owed = Save.ActiveRun.owedKarmaChoiceLevels;
        if (!owed.Contains(level))
            owed.Add(level);
    }

    /// <summary>Shows the choices that are owed. Does nothing while one of them is shown.</summary>
    public void Resume()
    {
        bool isRunning = _asking is { HasEnded: false };
        if (!isRunning && IsOwed)
            _asking = karma.Run(Co_AskAll());
    }

    /// <summary>Drops all choices with the end of the run.</summary>
    public void Forget()
    {
        _asking?.Stop();
        (_asking, _shown) = (null, null);
        karma.Blessings.Forget();
        Save.ActiveRun.karmaOfferSnapshots = [];
        Save.ActiveRun.owedKarmaChoiceLevels = [];
    }

    /// <summary>
    /// True for a run of an earlier version that the server is about to name. With its name all its cards begin anew.
    /// </summary>
    static bool IsNameless =>
        Save.ActiveRun.runId.Length == 0
        && DurableOutboundQueue.HasPendingLegacyNormalRunStartForUid(Save.Identity.Owner);

    /// <summary>Nothing comes after the last boss that a card could change.</summary>
    static bool IsAtLastBoss =>
        Save.CurrentStage is not StageType.Tutorial
        && GameManager.Instance.CurrentRoom is { Type: RoomType.Boss }
        && GameManager.Instance.IsCurrentFloorFinalContentFloor();

    /// <summary>The lowest level whose choice is owed; null for none.</summary>
    static int? Next
    {
        get
        {
            ActiveRunData run = Save.ActiveRun;
            int next = int.MaxValue;
            foreach (int level in run.owedKarmaChoiceLevels)
                next = Math.Min(next, level);
            foreach (KarmaOfferSnapshotData offer in run.karmaOfferSnapshots)
                if (offer is { IsUsable: true, IsResolved: false })
                    next = Math.Min(next, offer.karmaLevel);
            return next == int.MaxValue ? null : next;
        }
    }

    IEnumerator Co_AskAll()
    {
        try
        {
            while (Next is { } level)
            {
                KarmaOfferSnapshotData? offer = CanAsk ? karma.Offers.DrawOnce(level) : null;
                // Cards that are drawn, kept and shown in one step would hold up the fight.
                yield return null;
                if (offer is not { IsResolved: false } || !CanAsk)
                    continue;
                yield return Co_TeachFirst();
                if (CanAsk)
                    yield return Co_Ask(offer);
            }
        }
        finally
        {
            _shown = null;
        }
    }

    /// <summary>Teaches players who have never seen cards, once their fight is over.</summary>
    static IEnumerator Co_TeachFirst()
    {
        while (
            !Save.IsKarmaTutorialDone
            && GameManager.Instance.CurrentRoomPhase == GameManager.RoomPhase.Active
            && GameManager.Instance.CurrentRoom is { HasLivingEnemies: true }
        )
            yield return null;
        if (!Save.IsKarmaTutorialDone)
        {
            // The player sees the last foe fall, and ends whatever he does then, such as breaking an urn.
            double since = Game.Current.Clock.RealTime;
            yield return Wait.Seconds(FallSeconds);
            yield return Wait.While(() => IsHeroBusy(since), MostBusySeconds);
            // What the hero did may have opened a screen, such as the board for a blessing that lay there.
            yield return Wait.While(static () => GameManager.Instance.onPopupOpen);
        }
        TutorialManager lessons = TutorialManager.Instance;
        if (!CanAsk || !lessons.StartTutorialSequence(TutorialStepType.Karma))
            yield break;
        // Whatever ends the lesson, the cards come.
        while (lessons.CurrentStep == TutorialStepType.Karma)
            yield return null;
    }

    static bool IsHeroBusy(double since) =>
        !Game.Own<RestingHands>().HaveRested(since)
        || GameManager.Instance.ActivePlayer is { thisController.IsOnErrand: true };

    IEnumerator Co_Ask(KarmaOfferSnapshotData offer)
    {
        SceneObject? screen = Show(offer);
        while (_shown == offer && screen is { IsAlive: true })
            yield return null;
        _shown = null;
        // Something else has closed the cards. They come back a little later, or the two would fight for the screen.
        if (!offer.IsResolved)
            yield return Wait.RealSeconds(SecondsToTryAgain);
    }

    SceneObject? Show(KarmaOfferSnapshotData offer)
    {
        if (PopupCanvasManager.InstanceOrNone is not { } popups)
            return null;
        _shown = offer;
        List<KarmaChoiceData> cards =
        [
            .. Enumerable.Range(0, offer.cards.Count).Select(index => karma.Offers.ToChoice(offer, index)),
        ];
        List<KarmaChoiceData> others = [.. cards.Skip(CardsOnAPage)];
        bool canReroll = others.Count > 0 && Save.CurrentStage != StageType.Tutorial,
            wasTaken = false;
        popups.OpenKarmaSelectPopup(
            onComplete: () =>
            {
                if (_shown == offer)
                    _shown = null;
                Teach();
                if (wasTaken)
                    karma.ShowKarmaInfluenceBannerAndFx(BannerSeconds);
            },
            initialChoices: [.. cards.Take(CardsOnAPage)],
            rerollProvider: canReroll ? deliver => deliver(others) : null,
            onChoiceConfirmed: choice => wasTaken |= Answer(offer, choice),
            level: offer.karmaLevel
        );
        return popups.Object;
    }

    static void Teach()
    {
        TutorialManager lessons = TutorialManager.Instance;
        if (!lessons.IsStepCompleted(TutorialStepType.AfterKarma))
            lessons.StartTutorialSequence(TutorialStepType.AfterKarma, GameManager.Instance.ActivePlayer?.Object);
    }

    /// <summary>The first answer counts. True when a card was taken.</summary>
    bool Answer(KarmaOfferSnapshotData offer, KarmaChoiceData choice)
    {
        if (offer.IsResolved)
            return false;
        bool isSkipped = KarmaManager.IsSkipKarmaChoice(choice);
        int index = isSkipped ? KarmaOffers.NoCard : KarmaOffers.PlaceOf(offer, choice.id);
        if (index == KarmaOffers.NoCard && !isSkipped)
            return false;
        offer.selectedIndex = index;
        offer.selectionSkipped = isSkipped;
        offer.rewardBlessDelivered = choice.rewardBlessItemId < 1;
        // Nothing is saved between the mark and the card, or a game that ends here would have the one without the
        // other.
        if (!isSkipped && !Take(offer, choice))
        {
            offer.selectedIndex = KarmaOffers.NoCard;
            KarmaOffers.Keep(Save, $"karma-offer-apply-failed:{offer.karmaLevel}");
            return false;
        }
        KarmaOffers.Keep(
            Save,
            isSkipped ? $"karma-offer-skipped:{offer.karmaLevel}" : $"karma-offer-selected:{offer.karmaLevel}:{index}"
        );
        KarmaPick.Record(offer.karmaLevel, choice, index, offer.cardsHash);
        karma.NotifyKarmaChanged();
        return !isSkipped;
    }

    bool Take(KarmaOfferSnapshotData offer, KarmaChoiceData choice)
    {
        if (
            karma.GetEffectById(choice.positiveEffectId) is not KarmaPositiveEffect gain
            || karma.Offers.ResolveNegativeEffectOrFixed(choice.negativeEffectId, choice.grade) is not { } price
        )
        {
            Log.Warning($"[karma] nobody knows the card {choice.positiveEffectId} any more");
            return false;
        }
        karma.Chance.OfferKey = offer.offerKey;
        try
        {
            return karma.Cards.Take(gain, price, Math.Max(1, choice.grade), choice.negativeDurationFloors);
        }
        finally
        {
            karma.Chance.OfferKey = "";
        }
    }
}
