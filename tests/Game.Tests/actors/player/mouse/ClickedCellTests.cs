using Engine;
using Xunit;

public sealed class ClickedCellTests : MouseGround
{
    /// <summary>It tells that there is nothing to use, also where it reaches into the cell behind it.</summary>
    [Theory]
    [InlineData(4, 5, 0)]
    [InlineData(4, 3, 0.6f)]
    [InlineData(7, 7, 0.6f)]
    public void Scenery_answers_each_click_at_once_with_a_knock(int x, int y, float up)
    {
        SceneObject cage = Driver.Put<GridFeature>("stone-block", x, y).Object;
        for (int clicks = 0; clicks < 2; clicks++)
        {
            List<string?> heard = Driver.Listen();
            Click(x, y + up, 0.05f);
            Assert.Contains("Knock_Metal", heard);
            Assert.NotEqual(0, cage.GetInChildren<Sprite>().Object.LocalAngle);
            Driver.Run(3);
        }
    }
}
