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
        SecondsToTryAgain = 0.5f;

    Routine? _asking;
    KarmaOfferSnapshotData? _shown;

    /// <summary>The player sees the cards and hasn't chosen yet.</summary>
    public bool IsAsking => _shown is not null;

    /// <summary>The run has reached a level for which the player hasn't chosen yet.</summary>
    public bool IsOwed => Next is not null;

    /// <summary>
    /// Cards or their blessings are still to come, and the next floor is too late for them: nothing is offered at the
    /// last boss, and the lessons there don't wait for the one on cards.
    /// </summary>
    public bool IsLastChance =>
        (IsUnderWay || karma.Blessings.IsUnderWay)
        && CanAsk
        && (
            Save.CurrentStage is StageType.Tutorial
                ? !Save.IsKarmaTutorialDone
                : GameManager.Instance.FinalFloor.IsBossNext
        );

    /// <summary>
    /// False while the screen is covered, between rooms, and for a hero who has fallen. A fight is no obstacle, since
    /// the cards pause it.
    /// </summary>
    public static bool CanAsk =>
        GameManager.Instance.IsRoomSeen
        && GameManager.Instance.CurrentState is (GameManager.GameState.InRun or GameManager.GameState.Tutorial)
        && GameManager.Instance.ActivePlayer is not { CurrentHp: < 1 }
        && !IsAtLastBoss
        && !IsNameless;

    bool IsUnderWay => _asking is { HasEnded: false };

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Owe(int level)
    {
        if (IsAtLastBoss)
            return;
        // Runs that began with an earlier version have no session yet.
        if (Save.ActiveRun.runInProgress)
            Save.EnsureClientRunSessionForNormalRun((int)GameManager.Instance.currentPlayerType, "karma-offer");
        List<int> owed = Save.ActiveRun.owedKarmaChoiceLevels;
        if (!owed.Contains(level))
            owed.Add(level);
    }

    /// <summary>Shows the choices that are owed. Does nothing while one of them is shown.</summary>
    public void Resume()
    {
        if (!IsUnderWay && IsOwed)
            _asking = karma.Run(Co_AskAll());
    }

    /// <summary>Call it when the run ends: drops the choices and the blessings that are still owed.</summary>
    public void Forget()
    {
        _asking?.Stop();
        karma.Blessings.Forget();
        Save.ActiveRun.karmaOfferSnapshots = [];
        Save.ActiveRun.owedKarmaChoiceLevels = [];
    }

    /// <summary>
    /// True for a run of an earlier version that has no id yet, while the server is about to give it one. All its cards
    /// depend on that id.
    /// </summary>
    static bool IsNameless =>
        Save.ActiveRun.runId.Length == 0
        && DurableOutboundQueue.HasPendingLegacyNormalRunStartForUid(Save.Identity.Owner);

    /// <summary>
    /// After the last boss the run is over, so a card would change nothing. Modes that are a single fight offer cards
    /// until it is won.
    /// </summary>
    static bool IsAtLastBoss =>
        Save.CurrentStage is not StageType.Tutorial
        && GameManager.Instance is { FinalFloor: { IsHere: true } floor, CurrentRoom: { } room }
        && (room.Type == RoomType.Boss || floor.IsBossBeaten);

    /// <summary>The lowest level whose choice is owed; null when none is.</summary>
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
                // Drawing, saving and showing the cards in a single step would make the fight stutter.
                yield return null;
                if (offer is not { IsResolved: false } || !CanAsk)
                    continue;
                yield return FirstCards.Co_Announce();
                yield return Lull.Co_Await();
                if (CanAsk)
                    yield return Co_Ask(offer);
            }
        }
        finally
        {
            _shown = null;
        }
    }

    IEnumerator Co_Ask(KarmaOfferSnapshotData offer)
    {
        SceneObject? popups = Show(offer);
        while (_shown == offer && popups is { IsAlive: true })
            yield return null;
        _shown = null;
        // Something else has closed the cards. If they came back at once, the two would fight for the screen.
        if (!offer.IsResolved)
            yield return Wait.RealSeconds(SecondsToTryAgain);
    }

    /// <returns>
    /// What all popups hang under. When it goes with its scene, nobody tells that the cards are gone.
    /// </returns>
    SceneObject? Show(KarmaOfferSnapshotData offer)
    {
        // They may have gone with their scene.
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
                // Cards that went unanswered, as when the game ends, come back.
                if (offer.IsResolved)
                    FirstCards.LookBack();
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

    /// <summary>Keeps the player's first answer and ignores any other. True when he has taken a card.</summary>
    bool Answer(KarmaOfferSnapshotData offer, KarmaChoiceData choice)
    {
        if (offer.IsResolved)
            return false;
        // Some cards count the hero's gold, and that of the last foe often still flies to him.
        ItemFlight.FinishGold();
        bool isSkipped = KarmaManager.IsSkipKarmaChoice(choice);
        int index = isSkipped ? KarmaOffers.NoCard : KarmaOffers.PlaceOf(offer, choice.id);
        if (index == KarmaOffers.NoCard && !isSkipped)
            return false;
        offer.selectedIndex = index;
        offer.selectionSkipped = isSkipped;
        offer.rewardBlessDelivered = choice.rewardBlessItemId < 1;
        // Nothing may be saved between marking the offer and giving the card: a game that ends in between would come
        // back with one and without the other.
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
            Log.Warning(
                $"[karma] the card {choice.positiveEffectId} or its price {choice.negativeEffectId} no longer exists"
            );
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
