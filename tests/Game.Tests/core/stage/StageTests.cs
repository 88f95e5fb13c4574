/*
 * Plays a whole stage in a started game: the hero leaves floors 0 to 8 one after another, and the
 * room behind the ninth move must be the boss room.
 */
using Engine;
using Xunit;

public sealed class StageTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");

    public void Dispose() => _driver.Dispose();

    static GameManager Run => GameManager.Instance!; // Part of every game.
    static StageManager Stages => StageManager.Instance!; // As above.

    [Fact]
    public void A_hero_walks_from_the_first_floor_to_the_boss()
    {
        _driver.Run(1);
        for (int floor = 0; floor < 9; floor++)
        {
            Assert.Equal((floor, floor), (Stages.CurrentFloorIndex, Run.CurrentRoom?.roomData?.floor));
            Assert.Same(Run.CurrentRoom, Run.ActivePlayer?.ThisGrid?.GridTile?.Object.GetInParents<RoomController>());
            Run.MoveToNextFloor();
            // The flag must be up right after the move, or the wait below would end at once.
            Assert.True(Run.onTransition);
            _driver.StepUntil(() => !Run.onTransition, 10);
        }
        Assert.Equal(RoomType.Boss, Run.CurrentRoom?.roomData?.roomType);
    }
}
