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

    /// <summary>It had covered that place, and the mouse still rests there.</summary>
    [Fact]
    public void Once_a_wall_has_fallen_a_click_means_the_cell_behind_it()
    {
        ItemManager.Instance.AddPickaxes(1);
        Wall wall = Driver.Put<Wall>("breakable-wall", 4, 5);
        Click(4, 5.6f, 1);
        Assert.False(wall.IsAlive);
        Click(4, 5.6f, 1);
        Assert.Equal(new Vector2Int(4, 6), Cell);
    }
}
