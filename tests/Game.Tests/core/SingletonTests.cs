/*
 * Pins down which TutorialManager the static Instance and InstanceOrNone find, depending on the
 * running game, on whether the object has woken up and on which one came first. xUnit makes a new
 * object of this class for each test, so each begins with a Game that has no manager yet, and
 * Dispose ends that game.
 */
using Engine;
using Xunit;

public sealed class SingletonTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_first_one_stays_and_a_second_one_removes_itself()
    {
        Assert.Throws<InvalidOperationException>(static () => TutorialManager.Instance);
        SceneObject root = new("Managers"),
            later = new("Later");
        TutorialManager first = new SceneObject("Tutorial", root).Add<TutorialManager>();
        later.Add<TutorialManager>();
        Assert.Equal((first, false, true), (TutorialManager.Instance, later.IsAlive, root.StaysOnLoad));

        // While this second game lives, the lookup goes to it and finds nothing. Once it is
        // disposed, the manager of the first game is found again.
        using (var other = new Game(log: new TestLog()))
            Assert.Null(TutorialManager.InstanceOrNone);
        Assert.Same(first, TutorialManager.Instance);
    }

    [Fact]
    public void One_that_has_yet_to_wake_up_is_found_too()
    {
        TutorialManager sleeping = new SceneObject("Sleeping") { IsOn = false }.Add<TutorialManager>();
        Assert.Equal((null, sleeping), (TutorialManager.InstanceOrNone, TutorialManager.Instance));
    }

    [Fact]
    public void One_that_never_woke_up_does_not_keep_others_away()
    {
        var sleeping = new SceneObject("Sleeping") { IsOn = false };
        // Instance finds the sleeping one, yet must not hold on to it: after its destruction a
        // newcomer takes the place.
        Assert.Same(sleeping.Add<TutorialManager>(), TutorialManager.Instance);
        sleeping.Destroy();
        Assert.False(TutorialManager.HasInstance);
        Assert.Same(new SceneObject("Next").Add<TutorialManager>(), TutorialManager.Instance);
    }

    [Fact]
    public async Task All_are_there_while_the_game_quits()
    {
        TutorialManager manager = new SceneObject("Tutorial").Add<TutorialManager>();
        await _game.Application.Quit();
        Assert.Same(manager, TutorialManager.Instance);
    }
}
