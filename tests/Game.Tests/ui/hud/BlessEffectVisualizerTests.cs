using Engine;
using Xunit;

public sealed class BlessEffectVisualizerTests
{
    [Fact]
    public void Each_blessing_pops_also_right_after_another()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        Picture icon = driver.Content.All<Bless>().First().itemIcon;
        SceneObject shown = driver.Find<BlessEffectVisualizer>().imageBase.Object;
        EventManager.Instance.BroadcastBlessingEffect(icon);
        driver.Run(0.15f);
        EventManager.Instance.BroadcastBlessingEffect(icon);
        driver.Run(0.02f);
        Assert.InRange(shown.LocalScale.X, 0.6f, 0.9f);
        driver.Run(0.3f);
        Assert.Equal(1, shown.LocalScale.X, 0.001f);
    }
}
