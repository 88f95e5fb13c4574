/*
 * Sends freed souls to the sign of the karma gauge, first by killing an enemy of a running stage
 * and then by taking souls from the pool by hand. The stage tests step until the game manager
 * reports a room phase, because enemies, HUD and gauge are read right after that. What counts is
 * where the soul ends, whether one flies at all, and the scale of the sign, which swells on
 * arrival and then returns to one.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class FreedSoulsTests
{
    [Fact]
    public void A_soul_flies_into_the_gauge_and_is_gone()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        // One enemy is enough: all of them would fill the gauge, and play would wait for a card.
        GameManager.Instance.CurrentRoom.SpawnedEnemies[0].HealthSystem.ForceKill();
        driver.Run(0.2f);
        SoulFlight soul = driver.Find<SoulFlight>();
        Box sign = driver.Find<FreedSouls>().sign;
        // The soul lives in the world and the sign on the canvas, so the camera converts the first
        // before they are compared.
        Vector2 Away() => driver.Game.Drawing.Camera.ToCanvas(soul.Object.Position) - sign.AreaOnCanvas.Middle;
        float before = Away().Length();
        driver.StepUntil(() => !soul.IsActive, 1.5f);
        // The smaller bound counts: a soul that started 25 away must end within 25, one that
        // started 300 away within 40.
        Assert.InRange(Away().Length(), 0, Math.Min(before, 40));
        driver.Run(0.5f);
        Assert.Equal(Vector2.One, sign.Object.LocalScale);
    }

    /// <summary>The hidden mine has no karma.</summary>
    [Fact]
    public void No_soul_flies_to_a_gauge_that_is_hidden()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        driver.Find<BattlePanelController>().SetHiddenMineSectionsHidden(true);
        GameManager.Instance.CurrentRoom.SpawnedEnemies[0].HealthSystem.ForceKill();
        driver.Run(0.2f);
        Assert.Null(driver.Game.Scenes.Find<SoulFlight>());
    }

    [Fact]
    public void Each_soul_lets_the_gauge_pulse_also_right_after_another()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        FreedSouls souls = driver.Find<FreedSouls>();
        SoulFlight Free()
        {
            // Taken without an enemy, so that the test alone sets the 0.2 seconds between the two
            // flights.
            SoulFlight soul = Pool.Get(souls.soul, default).Need<SoulFlight>();
            soul.FlyTo(souls.sign);
            return soul;
        }
        Free();
        driver.Run(0.2f);
        SoulFlight second = Free();
        driver.StepUntil(() => !second.IsActive, 1.5f);
        driver.Run(0.05f);
        // Just after the second arrival the sign must be swollen; a pulse lost to the first soul
        // would leave it near 1.
        Assert.InRange(souls.sign.Object.LocalScale.X, 1.15f, 1.4f);
    }
}
