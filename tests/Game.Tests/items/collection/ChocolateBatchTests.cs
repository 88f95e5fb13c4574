/*
 * Checks the bag against chocolate that comes as two gifts and stays two batches. The constructor
 * takes both gifts, opens the bag and waits until the service counts nine pieces, so each test
 * begins with two cells that carry a batch id. The tests then click cells and popup buttons, step
 * the game until the server's answer shows, and read the result from the count texts of the cells.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>
/// Chocolate that keeps for some days lies in the bag by batches: here one of five pieces and one of four.
/// </summary>
public sealed class ChocolateBatchTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start(
        "ground",
        server: WelcomeGifts.Server(
            new Gift { item = ItemIDType.TimedChocolate, count = 5 },
            new Gift { item = ItemIDType.TimedChocolate, count = 4 }
        ),
        language: "en"
    );
    readonly CollectionUI _screen;

    public ChocolateBatchTests()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.SignIn();
        WelcomeGifts.Take(_driver);
        _driver.Find<PopupCanvasManager>().OpenCollection();
        _screen = Popups.Get<CollectionUI>();
        _driver.StepUntil(() => TimedChocolateService.Count == 5 + 4, maxSeconds: 5);
        _driver.Run(0.5f);
    }

    /// <summary>
    /// Cells of other things have no batch id and drop out. The rows are asked for anew on each
    /// call, so a refreshed bag is read as it is now.
    /// </summary>
    CollectionSlotUI[] Cells =>
        [
            .. Enumerable
                .Range(0, 10)
                .Select(place => _driver.RowOf<CollectionSlotUI>(_screen.slotContainer, place))
                .Where(static cell => cell.TimedBatchId is not null),
        ];

    /// <summary>
    /// Empty when no batch is highlighted.
    /// </summary>
    string Chosen => CountsOf(Cells.Where(static cell => cell.cell.highlightObject.IsOn));

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Each_batch_has_its_own_cell_and_says_how_long_it_keeps()
    {
        Assert.Equal("5 4", CountsOf(Cells));
        _driver.Click(Cells[^1]);
        Assert.Equal(("7 d left", "4"), (_screen.thing.timeLeft.Value, Chosen));
    }

    [Fact]
    public void After_a_piece_was_thrown_away_nothing_can_be_used_until_the_rest_is_read()
    {
        _driver.Click(Cells[^1]);
        _driver.Click(_screen.destroyButton);
        _driver.Run(0.5f);
        // The popup is open by now, so only the throwing away and the reading after it come late.
        _driver.Server.DelaySeconds = 1;
        _driver.Click(Popups.Get<DestroyItemPopupUI>().destroyConfirmButton);
        _driver.StepUntil(() => Chosen == "3", maxSeconds: 5);
        _driver.Run(0.1f);
        Assert.False(_screen.useButton.isPressable);
        Assert.True(_driver.Find<PopupCanvasManager>().loading.loadingPopup.IsActive);
        _driver.Server.DelaySeconds = 0;
        _driver.StepUntil(() => _screen.useButton.isPressable, maxSeconds: 5);
    }

    [Fact]
    public void When_a_whole_batch_was_eaten_nothing_is_chosen()
    {
        _driver.Click(Cells[^1]);
        _driver.Click(_screen.useButton);
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<ItemUsePopupUI>().confirmButton);
        // The popup offers the whole batch from the start: 9 - 4 leaves 5.
        _driver.StepUntil(() => TimedChocolateService.Count == 5 && !_screen.selectionPanel.IsOn, maxSeconds: 5);
    }

    static string CountsOf(IEnumerable<CollectionSlotUI> cells) =>
        string.Join(' ', cells.Select(static cell => cell.cell.countText.Value));
}
