/*
 * Checks the hero "silvia", whose hits warm up a gatling that a held key then winds up and fires
 * until it is empty. The tests call Ready once, hold the key with a target two cells ahead, and
 * wait for the hero's state to change. Ready also makes each hit add its attack to _shots, so the
 * list counts what has landed, not what has been fired.
 */
using Engine;
using Xunit;

public sealed class PlayerSilviaTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 3);
    readonly List<AttackData> _shots = [];

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(0, 20)]
    [InlineData(5, 10)]
    public void Hits_warm_up_a_gatling_that_shoots_itself_empty(int level, int hits)
    {
        PlayerSilvia hero = Ready(level);
        // Without extra shots the number of hits is exact: 20 to warm it up, and half as many at
        // level 5.
        hero.breakthrough3ExtraShot = 0;
        _ground.KeyDown(Key.D);
        _ground.StepUntil(() => hero.IsGatlingReady, maxSeconds: 12);
        Assert.Equal(hits, _shots.Count);
        // Drops the hits of the warming up, so that only the gatling's own are counted.
        _shots.Clear();
        _ground.StepUntil(() => !hero.IsGatlingReady, maxSeconds: 8);
        Assert.Equal(0, hero.BlastCountNormalized);
        // The last ones are still on their way.
        _ground.Run(0.2f);
        Assert.Equal(25, _shots.Count(shot => shot == hero.chargeAttack));
    }

    [Fact]
    public void Letting_go_turns_the_gatling_back_at_once()
    {
        PlayerSilvia hero = Ready(0);
        Picture usual = hero.Renderer.picture;
        // The second hold begins with a gatling that is still warm, and it must turn back just as
        // well.
        for (int hold = 0; hold < 2; hold++)
        {
            _ground.KeyDown(Key.D);
            _ground.StepUntil(() => hero.CurrentState == CharacterState.Casting, maxSeconds: 12);
            Assert.NotSame(usual, hero.Renderer.picture);
            _ground.Run(0.3f);
            _ground.KeyUp(Key.D);
            _ground.Step();
            Assert.Equal((usual, CharacterState.Idle), (hero.Renderer.picture, hero.CurrentState));
            // Letting go before the first shot costs nothing: the store is still full.
            Assert.Equal(1, hero.BlastCountNormalized);
        }
    }

    [Fact]
    public void Each_hold_winds_the_gatling_up_again_before_it_shoots()
    {
        PlayerSilvia hero = Ready(0);
        _ground.KeyDown(Key.D);
        _ground.StepUntil(() => hero.IsGatlingReady, maxSeconds: 12);
        _ground.StepUntil(() => hero.BlastCountNormalized < 0.5f, maxSeconds: 12);
        _ground.KeyUp(Key.D);
        // Lets shots under way land before the list is cleared, or they would look like shots of
        // the new hold.
        _ground.Run(0.5f);
        _shots.Clear();
        _ground.KeyDown(Key.D);
        // Ends 0.05 seconds before the winding up is over, so no shot may have landed yet,
        // although the gatling was already warm and half used.
        _ground.Run(0.2f + hero.ChargeTime - 0.05f);
        Assert.Empty(_shots);
        _ground.Run(0.3f);
        Assert.Contains(hero.chargeAttack, _shots);
    }

    PlayerSilvia Ready(int level)
    {
        PlayerSilvia hero = _ground.PutHero<PlayerSilvia>("silvia", level);
        _ground.PutTarget(2);
        hero.AttackSystem.onAttackHit += (_, hit) => _shots.Add(hit.AttackData);
        return hero;
    }
}
