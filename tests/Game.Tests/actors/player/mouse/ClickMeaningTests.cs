/*
 * Checks what a second click on cell (5, 4) does after the hero has struck something there. Each
 * case runs twice, after a pause of 0.2 and of 2.5 seconds, and both results are compared as one
 * pair. A trial sets up the foe or wall, strikes it, changes what has become of it, waits, clicks
 * again and sorts the outcome into blow, air or step.
 */
using Engine;
using Xunit;

/// <summary>What one more click at the same place means, as the table at the clicks says it.</summary>
public sealed class ClickMeaningTests
{
    /// <summary>What he has struck beside him, and what has become of it.</summary>
    public enum Last
    {
        Foe,
        FoeWhoHasGoneRound,
        FoeWhoHasGone,
        FoeWhoHasFallen,
        WallThatHasFallen,
    }

    public enum Again
    {
        Blow,

        /// <summary>A blow at nobody.</summary>
        Air,

        /// <summary>Onto that cell.</summary>
        Step,
    }

    [Theory]
    [InlineData(Last.Foe, Again.Blow, Again.Blow)]
    [InlineData(Last.FoeWhoHasGoneRound, Again.Blow, Again.Step)]
    [InlineData(Last.FoeWhoHasGone, Again.Air, Again.Step)]
    [InlineData(Last.FoeWhoHasFallen, Again.Air, Again.Step)]
    [InlineData(Last.WallThatHasFallen, Again.Air, Again.Step)]
    public void One_more_click_goes_on_with_the_last_one(Last last, Again atOnce, Again afterPause)
    {
        Assert.Equal((atOnce, afterPause), (Try(last, 0.2f), Try(last, 2.5f)));
    }

    static Again Try(Last last, float pause)
    {
        // A new ground for each pause, so that the first trial's wounds and steps can't affect the
        // second.
        using var trial = new Trial();
        return trial.ClickAgain(last, pause);
    }

    sealed class Trial : MouseGround
    {
        public Again ClickAgain(Last last, float pause)
        {
            Enemy? foe = last == Last.WallThatHasFallen ? null : Stand(5, 4);
            if (foe is null)
                BreakWall();
            else
                Strike(foe, last);
            Driver.Run(pause);
            // Read after the first blow and the pause, so that only the second click can count as
            // a loss of health.
            int? health = foe?.CurrentHp;
            bool strikes = false;
            Hero.AttackSystem.onActionAttackPerformed += (_, _) => strikes = true;
            Click(5, 4);
            // Without this, a click that did nothing at all would pass as a blow at nobody.
            Assert.True(strikes || Cell == new Vector2Int(5, 4));
            // The step is tested first. For a wall the foe is null, the comparison is false and
            // the result is Air, just as for a foe at (8, 8) who loses no health.
            return Cell == new Vector2Int(5, 4) ? Again.Step
                : foe?.CurrentHp < health ? Again.Blow
                : Again.Air;
        }

        void Strike(Enemy foe, Last last)
        {
            Click(5, 4, 0.3f);
            // A foe who has gone round stands at (4, 5), still beside the hero at (4, 4), while
            // (8, 8) is out of his reach. Last.Foe changes nothing.
            if (last == Last.FoeWhoHasFallen)
                foe.HealthSystem.ForceKill();
            else if (last != Last.Foe)
                foe.TeleportToGrid(last == Last.FoeWhoHasGoneRound ? Driver[4, 5] : Driver[8, 8]);
        }

        void BreakWall()
        {
            ItemManager.Instance.AddPickaxes(1);
            Wall wall = Driver.Put<Wall>("breakable-wall", 5, 4);
            Click(5, 4, 0);
            // Waits for the fall itself, so that the caller's pause begins when the wall is gone.
            Driver.StepUntil(() => !wall.IsAlive, maxSeconds: 1);
        }
    }
}
