/*
 * Opens a run's page of taken karma cards in a driven game and compares what the labels say, there
 * and in the list of lasting prices beside the board. The tests first wait for the room and then
 * replace the list of cards in the runtime save directly instead of taking them through an offer.
 * Floors are then counted on KarmaManager or by a real change of floor, and the views have to
 * follow that same list.
 */
using Engine;
using Xunit;

/// <summary>The page of the cards that a run has taken.</summary>
public sealed class KarmaInventoryPopupControllerTests : IDisposable
{
    const string Attack = "KarmaPositiveAttackBoostEffect_G1",
        Slow = "KarmaNegativeAttackSpeedReductionEffect_G1";

    readonly GameDriver _driver = GameDriver.Start("stage", language: "en");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Equal_cards_lie_there_once_and_count_down_where_they_are()
    {
        _driver.WaitForRoom();
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // Five entries make three cards on the page: the two equal ones of grade 1 share a place,
        // the unknown id is left out, and the one of grade 2 and the purified one follow.
        save.Runtime.acquiredKarmaCards =
        [
            Card(Attack, 1),
            Card(Attack, 1),
            Card("KarmaPositiveAttackBoostEffect_G2", 2),
            new() { positiveId = "nobody knows it" },
            Card("KarmaPositiveMaxHpBoostEffect_G1", 1, isPurified: true),
        ];
        PopupCanvasManager.Instance.blessInventoryController.Open(GameManager.Instance.ActivePlayer);
        _driver.Run(1);
        KarmaInventoryPopupController page = _driver.Find<KarmaInventoryPopupController>();
        page.pages.Choose(1);
        _driver.Run(0.5f);
        Assert.Equal((3, 1), (page.row.ActiveCards.Count, page.row.FocusedCard?.CardIndex));
        Assert.Equal("Purified", page.row.ActiveCards[2].negativeDescriptionLabel.Value);

        // A touchpad sends parts of a notch.
        for (int part = 0; part < 6; part++)
            _driver.Scroll(page.row, 0.1f);
        // Six parts of 0.1 make 0.6, and that moves the focus by one card, from 1 to 0. The -2
        // below then goes the other way, from 0 to 2.
        _driver.Run(0.5f);
        Assert.Equal(0, page.row.FocusedCard?.CardIndex);
        _driver.Scroll(page.row, -2);
        _driver.Run(0.5f);
        Assert.Equal(2, page.row.FocusedCard?.CardIndex);

        Assert.Contains(
            "for 3 floors",
            page.row.ActiveCards[0].negativeDescriptionLabel.Value,
            StringComparison.Ordinal
        );
        // One floor takes the first card from 3 to 2 while the page is open. The label has to
        // change in place, and the focus stays on card 2.
        _driver.Find<KarmaManager>().AdvanceNegativeKarmaFloor(0, 1);
        Assert.Contains(
            "for 2 floors",
            page.row.ActiveCards[0].negativeDescriptionLabel.Value,
            StringComparison.Ordinal
        );
        Assert.Equal(2, page.row.FocusedCard?.CardIndex);
    }

    /// <summary>A player knew neither which cards still worked, nor for how long.</summary>
    [Fact]
    public void What_cards_still_cost_stands_beside_the_board_and_a_press_there_shows_them()
    {
        _driver.WaitForRoom();
        _driver.Find<SaveLoadDataManager>().Runtime.acquiredKarmaCards =
        [
            Card(Attack, 1),
            Card("KarmaPositiveMaxHpBoostEffect_G1", 1, isPurified: true),
        ];
        LastingPrices prices = _driver.Find<LastingPrices>();
        // The price lasts 3 floors, so 2 are left after the first and 1 after the second. No frame
        // runs between the advance and the reading.
        foreach ((int floor, string shown) in new[] { (1, "<sprite=icons/boots> 2<"), (2, "<sprite=icons/boots> 1<") })
        {
            _driver.Find<KarmaManager>().AdvanceNegativeKarmaFloor(floor - 1, floor);
            Assert.StartsWith(shown, string.Concat(prices.Object.Children.Select(row => row.Get<Text>()?.Value)));
        }
        prices.Object.Need<Button>().Press();
        _driver.Run(1);
        Assert.True(_driver.Find<KarmaInventoryPopupController>().cards.IsOn);
    }

    [Fact]
    public void A_price_that_outlasts_the_run_stands_there_without_a_number()
    {
        _driver.WaitForRoom();
        KarmaCardSaveData card = Card(Attack, 1);
        // A price as long as the displayed stage can't end within the run, so its row holds the
        // icon alone.
        card.negativeDurationFloors = StageManager.Instance.GetDisplayedTotalFloors();
        _driver.Find<SaveLoadDataManager>().Runtime.acquiredKarmaCards = [card];
        _driver.Step();
        Text row = _driver.Find<LastingPrices>().Object.GetInChildren<Text>();
        Assert.Equal("<sprite=icons/boots>", row.Value);
        GameManager.Instance.MoveToNextFloor();
        _driver.StepUntil(static () => !GameManager.Instance.onTransition, maxSeconds: 10);
        // The floor is still counted on the card, though the row shows no number.
        Assert.Equal((1, "<sprite=icons/boots>"), (card.negativeElapsedFloors, row.Value));
    }

    static KarmaCardSaveData Card(string gain, int grade, bool isPurified = false) =>
        new()
        {
            positiveId = gain,
            negativeId = Slow,
            grade = grade,
            negativePurified = isPurified,
            negativeDurationFloors = 3,
        };
}
