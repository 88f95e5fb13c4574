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

    /// <summary>Words would be in the way of a fight, and whoever clicks on has read them.</summary>
    [Theory]
    [InlineData("stone-block", false, true)]
    [InlineData("stone-block", true, false)]
    [InlineData("prisoner", false, false)]
    public void Scenery_says_once_that_it_is_nothing_else(string thing, bool isFight, bool isTold)
    {
        GridFeature block = Driver.Put<GridFeature>(thing, 4, 5);
        if (isFight)
            BeginFight();
        else
            Driver.Find<GameManager>().EnterRoom(Driver.MakeRoom(RoomType.Combat));
        for (int clicks = 0; clicks < 2; clicks++)
        {
            Click(4, 5);
            Assert.Equal(isTold && clicks == 0, Driver.FindAll<InGameMessageView>().Count == 1);
            Driver.Run(4);
        }
        // In another room the same object is another thing.
        Pool.Return(block.Object);
        Driver.Put<GridFeature>(thing, 4, 5);
        Click(4, 5);
        Assert.Equal(isTold, Driver.FindAll<InGameMessageView>().Count == 1);
    }

    /// <summary>He has only aimed at the foe, and the fight is over by then.</summary>
    [Fact]
    public void Scenery_behind_the_last_foe_says_nothing()
    {
        PutInstead("mage", 6);
        SceneObject block = Driver.Put<GridFeature>("stone-block", 6, 5).Object;
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        Enemy foe = Stand(6, 3);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Driver.Press(Key.W);
        Driver.StepUntil(() => block.GetInChildren<Sprite>().Object.LocalAngle != 0, 2);
        Assert.True(foe.IsDie);
        Assert.DoesNotContain(Driver.FindAll<InGameMessageView>(), view =>
            view.Says(Game.Of<Texts>().Get("UI_Scenery"), block)
        );
    }
}
