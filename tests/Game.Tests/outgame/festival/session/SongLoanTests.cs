/*
 * Checks that a festival session leaves the camera, the scene objects and the two drawing colours
 * as it found them. One test makes visits of random length and content from a fixed seed and
 * compares a snapshot after each. The other makes the constructor of a session fail and looks for
 * remains. Both count scene objects with CountBelow.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>What a visit to the festival borrows, it gives back.</summary>
public sealed class SongLoanTests
{
    [Fact]
    public void Fifty_visits_that_end_anywhere_leave_nothing_behind()
    {
        using var driver = GameDriver.Start();
        CameraController camera = CameraController.Instance;
        // The camera gets a place and a zoom of its own, so that a session which merely resets it
        // to some default would be noticed.
        camera.Object.Position = new(3, 4);
        camera.ZoomTo(2, 0.5f);
        IChance chance = new SeededChance(4);
        // The first visit makes things that all later ones use again.
        Visit(driver, chance);
        (int, Vector2, Vector2?, Color, Color) before = Borrowed();
        for (int visits = 0; visits < 50; visits++)
        {
            Visit(driver, chance);
            Assert.Equal(before, Borrowed());
        }
        // The height isn't part of the snapshot. A zoom of 2 halves 13.5 to 6.75, which must still
        // hold after all visits.
        Assert.Equal(13.5f / 2, camera.Object.Get<Camera>().heightInCells, 0.001f);

        (int, Vector2, Vector2?, Color, Color) Borrowed() =>
            (
                CountBelow(driver.Game.Tree.Root),
                camera.Object.Position,
                camera.FixedWorldPosition,
                driver.Game.Drawing.Dark,
                driver.Game.Drawing.Beyond
            );
    }

    [Fact]
    public void A_session_that_fails_to_begin_gives_back_what_it_had_taken()
    {
        using var driver = GameDriver.Start();
        int before = CountBelow(driver.Game.Tree.Root);
        Vector2 place = CameraController.Instance.Object.Position;
        // The lantern in place of the map makes the constructor throw. The caller then has no
        // session to dispose of, so the constructor has to clean up by itself.
        MoonCollectSettings settings = SongVisit.Settings(settings =>
            settings.mapPrefab = driver.Content.Get<Template>("lotus-lantern")
        );
        Assert.Throws<InvalidOperationException>(() => new MoonCollectSession(settings));
        Assert.Equal((before, place), (CountBelow(driver.Game.Tree.Root), CameraController.Instance.Object.Position));
    }

    static void Visit(GameDriver driver, IChance chance)
    {
        Vector2 place = CameraController.Instance.Object.Position;
        using (var session = MoonFesModeManager.RequireInstance().CreateSession())
        {
            Assert.NotEqual(place, CameraController.Instance.Object.Position);
            session.SelectSong(chance.Next(0, session.Settings.songs.Length));
            session.SelectDifficulty(chance.Next(1, 6));
            if (chance.Next(0, 5) == 0)
                session.StartCalibration(4);
            else
                session.StartPlay();
            // Steps count down and toggle at multiples of 300: a visit of 700 steps toggles twice,
            // one of 400 once, so visits also end in a break. With 0 steps the session is disposed
            // of right after its start.
            for (int steps = chance.Next(0, 1500); steps > 0; steps--)
            {
                driver.Step();
                session.UpdateView();
                if (steps % 300 == 0)
                    session.TogglePlayPause();
                if (steps % 40 == 0)
                    session.Attack((MoonCollectDirection)chance.Next(0, 4));
            }
        }
        driver.Step();
    }

    /// <summary>
    /// Counts the object itself too, so one with two childless children gives 3.
    /// </summary>
    static int CountBelow(SceneObject at) => 1 + at.Children.Sum(CountBelow);
}
