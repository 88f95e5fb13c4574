/*
 * Runs a remark as a tutorial routine, waits until its speech bubble is up, and checks that no
 * bubble is active any more once a blessing is offered.
 */
using Xunit;

public sealed class RemarksTests
{
    /// <summary>The board once hid a half of it.</summary>
    [Fact]
    public void A_remark_ends_when_a_screen_opens_over_it()
    {
        using var game = new BoardGame();
        WorldSpaceCanvasRoot bubbles = game.Driver.Find<WorldSpaceCanvasRoot>();
        TutorialManager.Instance.Run(Remarks.Co_Say("lesson.second", game.Hero.Object));
        game.Driver.Run(0.2f);
        Assert.True(bubbles.HasActiveSpeechBubble);
        game.Offer(BlessTag.Power);
        Assert.False(bubbles.HasActiveSpeechBubble);
    }
}
