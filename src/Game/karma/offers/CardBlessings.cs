using System.Collections;
using System.Globalization;
using Engine;

/// <summary>
/// Hands out the blessings that taken cards give. A blessing that the player doesn't lay on his board is offered again,
/// also after a restart of the game.
/// </summary>
public sealed class CardBlessings(KarmaManager karma)
{
    const float SecondsToTryAgain = 0.5f;

    Routine? _giving;
    Action? _withdraw;

    public bool IsAnyOwed => Next is not null;

    /// <summary>Blessings are still to come, or one of them is being laid.</summary>
    public bool IsUnderWay => _giving is { HasEnded: false };

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    static KarmaOfferSnapshotData? Next => Save.ActiveRun.karmaOfferSnapshots.Find(static offer => OwedBy(offer) > 0);

    public bool Owes(int itemId) => Save.ActiveRun.karmaOfferSnapshots.Exists(offer => OwedBy(offer) == itemId);

    /// <summary>Begins to hand out the blessings that are still owed, unless that goes on already.</summary>
    public void Resume()
    {
        if (!IsUnderWay && IsAnyOwed)
            _giving = karma.Run(Co_Give());
    }

    /// <summary>Call it when the run ends: nothing is owed any more.</summary>
    public void Forget()
    {
        _giving?.Stop();
        _withdraw?.Invoke();
        (_giving, _withdraw) = (null, null);
    }

    IEnumerator Co_Give()
    {
        while (Next is { } offer)
        {
            KarmaOfferCardSnapshotData card = offer.cards[offer.selectedIndex];
            // The game may have been closed when the blessing lay on the board, but wasn't marked as delivered yet.
            bool isLaid = Save.Runtime.blessings.Exists(blessing => blessing.sourceOfferKey == offer.offerKey);
            if (isLaid || DataManager.Instance.ItemDB.GetItemByID(card.rewardBlessItemId) is not Bless record)
            {
                MarkDelivered(offer);
                continue;
            }
            yield return null;
            yield return Lull.Co_Await();
            if (karma.Choices.IsAsking || !KarmaChoices.CanAsk || GameManager.Instance.ActivePlayer is not { } hero)
                continue;
            bool hasEnded = false;
            _withdraw = PopupCanvasManager.Instance.blessBingoPopupController.Give(
                hero,
                Make(record, card.rewardBlessTags, offer.offerKey),
                laid: () => MarkDelivered(offer),
                ended: _ => hasEnded = true
            );
            while (!hasEnded)
                yield return null;
            _withdraw = null;
            if (!offer.rewardBlessDelivered)
                yield return Wait.RealSeconds(SecondsToTryAgain);
        }
    }

    /// <summary>The blessing that the taken card still owes; 0 for none.</summary>
    static int OwedBy(KarmaOfferSnapshotData offer) =>
        offer is { IsUsable: true, rewardBlessDelivered: false, selectedIndex: >= 0 and var taken }
        && taken < offer.cards.Count
            ? offer.cards[taken].rewardBlessItemId
            : 0;

    /// <summary>Saves the mark in one go with the board, on which the blessing now lies.</summary>
    static void MarkDelivered(KarmaOfferSnapshotData offer)
    {
        offer.rewardBlessDelivered = true;
        Save.SyncPersistedActiveRunRuntimeState($"karma-random-bless-delivered:{offer.offerKey}");
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    /// <summary>The same offer always gives the same blessing, however often it is handed out.</summary>
    static BlessInstance Make(Bless record, IEnumerable<string> tags, string offerKey)
    {
        string key = string.Create(
            CultureInfo.InvariantCulture,
            $"KarmaRandomBlessInstance|{offerKey}|{record.itemID}"
        );
        string id = RoomRngKeyUtility.BuildDeterministicInstanceId(
            offerKey,
            string.Create(CultureInfo.InvariantCulture, $"karma-random-bless:{record.itemID}")
        );
        var blessing = new BlessInstance(record, new SeededChance(CardChance.SeedOf(key)), id, tagsToActivate: 0)
        {
            SourceOfferKey = offerKey,
        };
        blessing.ActiveTags.Clear();
        foreach (string tag in tags)
            if (Enum.TryParse(tag, ignoreCase: true, out BlessTag known) && Enum.IsDefined(known))
                blessing.ActiveTags.Add(known);
        return blessing;
    }
}
