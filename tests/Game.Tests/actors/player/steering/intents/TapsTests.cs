/*
 * Checks that a blocked step to the right shifts the hero's ChildTransform for a moment, then
 * leaves him in cell (4, 4) with no offset.
 */
using Engine;
using Xunit;

public sealed class TapsTests : HeroGround
{
    [Theory]
    [InlineData("altar")]
    [InlineData("fence on the edge")]
    [InlineData("roots")]
    public void Who_walks_against_something_is_seen_to_bump_into_it(string hindrance)
    {
        // The altar stands in the cell he walks towards, the fence in his own cell on its right
        // edge, and roots hold the hero himself.
        if (hindrance == "altar")
            Driver.Put<Alter>("first-altar", 5, 4);
        else if (hindrance == "roots")
            Hero.ConditionHandler.AddEffect(StatusType.Root, 0, null, this);
        else
            Driver.Put<IcePuzzleWall>("ice-fence", 4, 4, static fence => fence.wallType = WallType.I_Right);
        Driver.Press(Key.D);
        Driver.StepUntil(() => Hero.ChildTransform.LocalPosition.X > 0.1f, 0.2f);
        Driver.Run(0.5f);
        Assert.Equal((new(4, 4), 0f), (Cell, Hero.ChildTransform.LocalPosition.X));
    }
}
