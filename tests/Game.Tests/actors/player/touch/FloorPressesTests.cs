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
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    void Click(float x, float y)
    {
        Vector2 place = PlaceOf(x, y);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.6f);
    }

    Vector2 PlaceOf(float x, float y) => _driver.Game.Drawing.Camera.ToCanvas(new(x, y));
}
