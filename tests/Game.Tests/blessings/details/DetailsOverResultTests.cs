/*
 * Opens a blessing's details from a slot of the result screen and checks that the popup comes up
 * inside the canvas of that screen, so that it isn't hidden behind it, and has left that canvas
 * once the result is confirmed.
 */
using Xunit;

public sealed class DetailsOverResultTests
{
    [Fact]
    public void Blessings_of_a_result_can_be_read_in_front_of_it()
    {
        using var game = new BoardGame();
        game.Lay(4, "fork", BlessTag.Time);
        TransitionCanvasManager covers = game.Driver.Find<TransitionCanvasManager>();
        covers.ShowResultWithTransition(true, null, null);
        game.Driver.Run(3);
        game.Driver.Click(covers.resultPanel.victoryBoardView3x3.slots[4]);
        game.Driver.Run(0.5f);
        BlessInfoPopup details = Popups.Get<BlessInfoPopup>();
        Assert.True(details.IsOpen && details.Object.IsIn(covers.Object));
        game.Driver.Click(details.closeButton);
        game.Driver.Run(0.5f);
        Assert.False(details.IsOpen);
        game.Driver.Click(covers.resultPanel.victoryConfirmButton);
        game.Driver.Run(2);
        Assert.False(details.Object.IsIn(covers.Object));
    }
}
