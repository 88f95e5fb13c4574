/*
 * Checks that scenes change behind a cover, that requests do not get in each other's way, and what
 * happens when a scene is missing. In most tests the Loaded event and the callbacks write into the
 * same list, so it shows which scenes came and what ran after them.
 */
using Engine;
using Xunit;

public sealed class SceneTransitionTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly List<string> _told = [];

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Another_scene_comes_behind_the_cover()
    {
        _driver.Game.Scenes.Loaded += _told.Add;
        Covers.BeginScenePreload("places");
        // A blank name must log no error: the single one counted below belongs to beforeActivate.
        Covers.BeginScenePreload(" ");
        _driver.Run(0.2f);
        Covers.TransitionToScene(
            TransitionType.Fade,
            "places",
            0.2f,
            beforeActivate: () => throw new InvalidOperationException("no save"),
            afterActivate: () => _told.Add("ready"),
            duration: 0.5f
        );
        // Refused while the change to "places" is under way, with a warning that names both
        // scenes.
        Covers.TransitionToScene(TransitionType.Fade, "playground", afterActivate: () => _told.Add("never"));
        Assert.Contains(_driver.Log.Warnings, warning =>
            warning.EndsWith("requested=playground active=places", StringComparison.Ordinal)
        );
        // Closing takes 0.5 s and the wait 0.2 s, so nothing may load before 0.7 s. After 0.85 s
        // the scene is there, although beforeActivate threw.
        _driver.Run(0.65f);
        Assert.Empty(_told);
        _driver.Run(0.2f);
        Assert.Equal(["places", "ready"], _told);
        Assert.True(Covers.IsCovered);
        _driver.Run(1.1f);
        Assert.False(Covers.IsCovered);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        // The callback that has failed keeps no later change from beginning.
        Covers.TransitionToScene(TransitionType.Circle, "playground", keepCovered: true);
        _driver.Run(3);
        Assert.Equal("playground", _told[^1]);
        Assert.True(Covers.IsCovered);
    }

    [Fact]
    public void A_scene_prepared_for_nothing_never_begins()
    {
        _driver.Game.Scenes.Loaded += _told.Add;
        Covers.BeginScenePreload("effects");
        _driver.Step();
        Covers.BeginScenePreload("places");
        _driver.Step();
        // Neither prepared scene is the one asked for, so both must be dropped without being
        // reported as loaded.
        Covers.TransitionToScene(TransitionType.Scroll, "playground");
        _driver.Run(3);
        Assert.Equal(["playground"], _told);
    }

    [Fact]
    public void A_scene_that_is_missing_leads_back_to_the_title_behind_the_cover()
    {
        Covers.TransitionToScene(TransitionType.Scroll, "nowhere");
        _driver.Run(3);
        // The cover stays closed while the restart scene is set, so the failed change is not seen.
        Assert.Equal((true, "0.Boot"), (Covers.IsCovered, _driver.Game.Application.RestartScene));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void The_title_stays_dark_until_it_is_ready()
    {
        _driver.Game.Scenes.Define("0.Title", () => SceneObject.Detached("Title"));
        _driver.Game.Scenes.Load("0.Title");
        // Loading the title alone must not open the screen, however long it takes;
        // ReleaseTitleBootCover does that, here within 0.4 s.
        _driver.Run(20);
        Assert.True(Covers.IsCovered);
        Covers.ReleaseTitleBootCover(0.4f);
        _driver.Run(0.5f);
        Assert.False(Covers.IsCovered);
    }
}
