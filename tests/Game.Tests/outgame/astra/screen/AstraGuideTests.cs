/*
 * Shows each gift in each language and collects the texts that come too near to the bubble's lower
 * end, so that one run names them all.
 */
using Engine;
using Xunit;

public sealed class AstraGuideTests
{
    [Fact]
    public void In_each_language_all_that_a_gift_does_stands_within_the_bubble()
    {
        const float Edge = 20;
        using GameDriver driver = GameDriver.Start("ground");
        var bubble = driver.OpenPopup<AstraPopupUI>().Object.GetInChildren<AstraGuide>(alsoInactive: true);
        bubble.Show(AstraManager.Instance.RewardTable.rewards[0]);
        driver.Run(0.5f);
        // Measured once, after the first gift has been shown for half a second, and used for all
        // the others.
        float paper = bubble.Object.Get<Box>().Size.Y;
        Box words = bubble.detail.Object.Get<Box>();
        var mistakes = new List<string>();
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            foreach (AstraRewardEntry gift in AstraManager.Instance.RewardTable.rewards)
            {
                bubble.Show(gift);
                driver.Step();
                // The text's top plus its height at this width: on a paper of 300 it may reach
                // down to 280.
                if (words.fill.Top + bubble.detail.SizeIn(words.Size).Y > paper - Edge)
                    mistakes.Add($"{language}: {bubble.detail.Value}");
            }
        }
        Assert.Empty(mistakes);
    }
}
