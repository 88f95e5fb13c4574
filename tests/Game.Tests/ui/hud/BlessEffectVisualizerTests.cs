/*
 * Checks the effect that plays when a blessing's picture is broadcast. Both tests start a stage,
 * wait up to five seconds for its room to get a phase, then send the picture through the event
 * manager and measure what the visualizer shows after a set time.
 */
using System.Numerics;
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
        // The second signal came 0.15 s after the first. Its pop has to begin anew, so 0.02 s
        // later the picture is under full size again.
        Assert.InRange(shown.LocalScale.X, 0.6f, 0.9f);
        driver.Run(0.3f);
        Assert.Equal(1, shown.LocalScale.X, 0.001f);
    }

    [Fact]
    public void It_pops_over_its_own_cell()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        var blessing = new BlessInstance(driver.Content.All<Bless>().First(), 1);
        BingoSlotUI cell = FixedCanvasManager.InstanceOrNone!.MobileBingoBoardView_3X3_P1.slots[5]; // A run has it.
        cell.SetBless(blessing);
        // The signal carries just the picture, so the cell must hold the blessing beforehand for
        // the effect to find its place.
        EventManager.Instance.BroadcastBlessingEffect(blessing.BaseData.itemIcon);
        driver.Run(0.5f);
        Vector2 away =
            driver.Find<BlessEffectVisualizer>().baseObject.AreaOnCanvas.Middle
            - cell.Object.Need<Box>().AreaOnCanvas.Middle;
        Assert.InRange(away.Length(), 0, 1);
    }
}
