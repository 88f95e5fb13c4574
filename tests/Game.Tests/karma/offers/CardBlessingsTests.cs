/*
 * Follows a blessing from the karma card that promises it to the board where the player lays it.
 * The reward is worked out from the offer's key and the card's index, so it can be found again at
 * any time. TakenOffer builds an offer that is answered but not delivered, and Resume opens the
 * board for it. The offer counts as delivered only when the player has laid the blessing and
 * confirmed.
 */
using Xunit;

/// <summary>Cards that give a blessing.</summary>
public sealed class CardBlessingsTests : IDisposable
{
    const string Gain = "KarmaPositiveRandomBlessingEffect_G2";

    readonly GameDriver _driver = GameDriver.Start("stage");
    readonly SaveLoadDataManager _save;

    public CardBlessingsTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _driver.WaitForRoom();
    }

    static BlessBingoPopupController Board => PopupCanvasManager.Instance.blessBingoPopupController;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_card_of_an_offer_always_gives_the_same()
    {
        (int, string) Draw(string offer, int card)
        {
            Assert.True(
                KarmaPositiveRandomBlessingEffect.TryResolveDeterministicReward(
                    offer,
                    card,
                    Gain,
                    out int item,
                    out List<string> tags
                )
            );
            Assert.NotEmpty(tags);
            return (item, string.Join(',', tags));
        }

        // The same key and index must give the same item and tags, as the reward is drawn again
        // from them and not from a running chance.
        Assert.Equal(Draw("a", 1), Draw("a", 1));
        // At least two of nine cards differ, so the index really takes part in the draw.
        Assert.True(Enumerable.Range(0, 9).Select(card => Draw("a", card)).Distinct().Count() > 1);
    }

    [Fact]
    public void A_blessing_that_is_not_laid_comes_back_until_it_is()
    {
        KarmaOfferSnapshotData offer = TakenOffer();
        _save.ActiveRun.karmaOfferSnapshots.Add(offer);
        // The offer has to be in the save before this call, which looks there for blessings that
        // are still owed.
        _driver.Find<KarmaManager>().Blessings.Resume();
        // Closing the board without laying the blessing doesn't use it up: the board opens by
        // itself again, twice here and a third time below.
        for (int closed = 0; closed < 2; closed++)
        {
            _driver.StepUntil(() => Board.view.IsOpen, 3);
            Board.Close();
            _driver.StepUntil(() => !Board.view.IsOpen, 3);
            Assert.False(offer.rewardBlessDelivered);
        }
        _driver.StepUntil(() => Board.view.IsOpen, 3);
        _driver.Run(1);
        // IndexOf finds the first slot that isn't cursed, so thorns on the board can't spoil the
        // drag.
        _driver.Drag(
            Board.view.SourceBlessSlot,
            Board.view.CurrentBoard.slots[Array.IndexOf(BingoManager.Instance.GetCursedSlots(), false)],
            restSeconds: 0.3f
        );
        _driver.Run(0.6f);
        _driver.Click(Board.view.ConfirmButton);
        _driver.StepUntil(() => offer.rewardBlessDelivered, 5);
        // Five more seconds would be enough for the board to come back, as it did after each
        // closing, but now it must stay closed.
        _driver.Run(5);
        // The blessing carries the key of its offer, which tells it apart from the same item won
        // elsewhere.
        Assert.Contains(GameManager.Instance.ActivePlayer.currentPlayerBlesses.MyArtifacts.Values, blessing =>
            blessing.SourceOfferKey == offer.offerKey && blessing.BaseData.itemID == offer.cards[0].rewardBlessItemId
        );
        Assert.False(Board.view.IsOpen);
    }

    /// <summary>An offer whose only card was taken, and gives a blessing that isn't laid yet.</summary>
    static KarmaOfferSnapshotData TakenOffer()
    {
        const string Key = "offer";
        // The reward is resolved with the same key, index 0 and effect as the offer below, so the
        // ids written into the card match what the game would draw.
        Assert.True(
            KarmaPositiveRandomBlessingEffect.TryResolveDeterministicReward(
                Key,
                0,
                Gain,
                out int item,
                out List<string> tags
            )
        );
        // Index 0 marks the card as taken, while rewardBlessDelivered keeps its default of false.
        // Together they make the blessing one that is still owed.
        return new()
        {
            karmaLevel = 1,
            offerKey = Key,
            selectedIndex = 0,
            cardsHash = "hash",
            cards =
            [
                new()
                {
                    positiveEffectId = Gain,
                    negativeEffectId = "KarmaNegativeLoseKeyEffect_G1",
                    grade = 2,
                    rewardBlessItemId = item,
                    rewardBlessTags = tags,
                },
            ],
        };
    }
}
