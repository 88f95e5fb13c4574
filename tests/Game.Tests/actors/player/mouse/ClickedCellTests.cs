using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class ClickedCellTests : MouseGround
{
    /// <summary>It tells that there is nothing to use, also where it reaches into the cell behind it.</summary>
    [Theory]
    [InlineData(4, 5, 0)]
    [InlineData(4, 3, 0.6f)]
    [InlineData(7, 7, 0.6f)]
    public void Scenery_answers_each_click_at_once_with_a_dull_knock(int x, int y, float up)
    {
        SceneObject cage = Driver.Put<GridFeature>("stone-block", x, y).Object;
        for (int clicks = 0; clicks < 2; clicks++)
        {
            List<string?> heard = Driver.Listen();
            Click(x, y + up, 0.05f);
            Assert.Contains(nameof(SfxId.World_Wall_Hit), heard);
            Assert.NotEqual(0, cage.GetInChildren<Sprite>().Object.LocalAngle);
            Driver.Run(3);
        }
    }

    /// <summary>The mouse rests, but the view goes with him.</summary>
    [Fact]
    public void Who_has_walked_by_keys_through_a_wall_that_he_opened_is_not_led_back()
    {
        ItemManager.Instance.AddPickaxes(1);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Wall wall = Driver.Put<Wall>("breakable-wall", 4, 3);
        Vector2 place = PlaceOf(4, 3);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.False(wall.IsAlive);
        for (int steps = 0; steps < 2; steps++)
        {
            Driver.Press(Key.S);
            Driver.Run(0.5f);
        }
        Driver.Run(1);
        Grid? pointedAt = GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place));
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal(pointedAt, Hero.ThisGrid);
    }
}
