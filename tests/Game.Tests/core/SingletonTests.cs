using Engine;
using Xunit;

public sealed class SingletonTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_first_one_stays_and_a_second_one_removes_itself()
    {
        Assert.Null(TutorialManager.Instance);
        SceneObject root = new("Managers"),
            later = new("Later");
        TutorialManager first = new SceneObject("Tutorial", root).Add<TutorialManager>();
        later.Add<TutorialManager>();
        Assert.Equal((first, false, true), (TutorialManager.Instance, later.IsAlive, root.StaysOnLoad));

        using (var other = new Game(log: new TestLog()))
            Assert.Null(TutorialManager.Instance);
        Assert.Same(first, TutorialManager.Instance);
    }

    [Fact]
    public void The_scenes_are_searched_once_until_the_known_one_is_gone()
    {
        var sleeping = new SceneObject("Sleeping") { IsOn = false };
        Assert.Null(TutorialManager.Instance);
        TutorialManager unseen = sleeping.Add<TutorialManager>();
        Assert.Null(TutorialManager.Instance);

        SceneObject known = new("Known");
        known.Add<TutorialManager>();
        known.Destroy();
        Assert.False(TutorialManager.HasInstance);
        Assert.Same(unseen, TutorialManager.Instance);
    }

    [Fact]
    public void One_that_never_woke_up_does_not_keep_others_away()
    {
        var sleeping = new SceneObject("Sleeping") { IsOn = false };
        Assert.Same(sleeping.Add<TutorialManager>(), TutorialManager.Instance);
        sleeping.Destroy();
        Assert.False(TutorialManager.HasInstance);
        Assert.Same(new SceneObject("Next").Add<TutorialManager>(), TutorialManager.Instance);
    }

    [Fact]
    public async Task Nobody_is_found_while_the_game_quits_but_who_registered_is_still_known()
    {
        TutorialManager manager = new SceneObject("Tutorial").Add<TutorialManager>();
        await _game.Application.Quit();
        Assert.Null(TutorialManager.Instance);
        Assert.True(TutorialManager.TryGetInstance(out TutorialManager? known));
        Assert.Same(manager, known);
    }
}
