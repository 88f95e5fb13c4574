/*
 * Presses the room's floor with the mouse and checks where the hero ends up. The constructor puts
 * him on cell (4, 4) and opens the controls; a test then turns a floor position into a canvas
 * place through the camera, touches it, lets game time run and lifts again. Longer walks skip the
 * mouse and hand the controller a cell directly.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class FloorPressesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public FloorPressesTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        _driver.Run(0.2f);
    }

    Vector2Int Cell => _hero.ThisGrid.pos;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_click_beside_the_hero_is_a_step_or_a_blow_and_brings_no_pad()
    {
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        Enemy foe = _driver.Put<Enemy>("panic", 5, 5);
        int before = foe.CurrentHp;
        // His head reaches into the row behind him.
        Click(5, 5.7f);
        Assert.True(foe.CurrentHp < before);
        Assert.Equal((new Vector2Int(4, 5), false), (Cell, _driver.Find<VirtualController>().upButton.IsActive));
    }

    [Fact]
    public void Held_down_it_charges()
    {
        Vector2 place = PlaceOf(4, 5);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.5f);
        Assert.Equal(CharacterState.Casting, _hero.CurrentState);
        // Half a second is a hold, so lifting ends the charge and must not also count as a click:
        // he stays on (4, 4).
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>Whoever clicks on something behind it hasn't chosen to be hurt, or to break anything.</summary>
    [Theory]
    [InlineData("spikes", 0, 5)]
    [InlineData("spikes", 1, 8)]
    [InlineData("pot", 0, 5)]
    public void Sent_far_away_he_goes_around_what_bars_his_way_or_stops_before_it(string bar, int gaps, int row)
    {
        // Bars row 6, but leaves its first walkable cells open, as many as gaps says. With spikes
        // and no gap he stops at row 5; with one gap he walks through it and reaches row 8.
        foreach (
            Grid cell in Enumerable
                .Range(-20, 40)
                .Select(static x => GridRepository.Instance.GetGridAt(x, 6))
                .OfType<Grid>()
                .Where(static cell => cell.IsWalkable)
                .Skip(gaps)
        )
            if (bar == "pot")
                _driver.Put<GridFeature>(bar, cell.x, cell.y);
            else
                _driver.Put<TrapSpike>(bar, cell.x, cell.y);
        // Read after the bar is laid, so an equal value later shows that the walk itself cost no
        // health.
        int health = _hero.CurrentHp;
        _hero.thisController.Use(_driver[4, 8]);
        _driver.Run(6);
        Assert.Equal((new Vector2Int(4, row), health), (Cell, _hero.CurrentHp));
        Assert.False(_hero.thisController.IsOnErrand);
        // Clicked itself, a trap is only gone to, and a pot is broken.
        _hero.thisController.Use(_driver[1, 6]);
        _driver.Run(6);
        Assert.NotEqual(new Vector2Int(1, 6), Cell);
        Assert.Equal((null, health), (_driver[1, 6].GridEntity, _hero.CurrentHp));
    }

    void Click(float x, float y)
    {
        Vector2 place = PlaceOf(x, y);
        _driver.Touch(InputEvent.Mouse, place);
        // Short enough to stay a click; the longer run after the lift lets the step or blow
        // finish.
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.6f);
    }

    Vector2 PlaceOf(float x, float y) => _driver.Game.Drawing.Camera.ToCanvas(new(x, y));
}
