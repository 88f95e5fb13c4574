using Xunit;

public sealed class VanishingTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_dives_away_comes_back_even_when_its_cell_is_taken(bool isTaken)
    {
        Player hero = _ground.Put<Player>("warrior", 3, 4);
        Enemy owl = _ground.Put<Enemy>("owl", 6, 4);
        _ground.StepUntil(() => owl.IsVanished, maxSeconds: 8);
        Assert.Null(owl.ThisGrid);
        // Nothing touches it meanwhile.
        owl.ConditionHandler.AddEffect(StatusType.Stun, 0, hero, this);
        owl.HealthSystem.TakeDamage(Fighters.Hit(1000));
        Assert.Equal((false, owl.MaxHp), (owl.ConditionHandler.HasAnyStatus(), owl.CurrentHp));
        if (isTaken)
            for (int x = 0; x < 9; x++)
            for (int y = 2; y < 7; y++)
                if (!_ground[x, y].HasMainObject())
                    _ground.Put(new GridFeature(), x, y);
        int health = hero.CurrentHp;
        _ground.StepUntil(() => !owl.IsVanished, maxSeconds: 4);
        Assert.True(hero.CurrentHp < health);
        Assert.Equal(owl, owl.ThisGrid?.GridEntity);
        _ground.Run(1);
        Assert.False(owl.HealthSystem.IsImmortal);
        Assert.True(owl.Collider.IsOn);
    }

    [Fact]
    public void It_comes_back_when_its_will_is_taken_from_it()
    {
        _ground.Put<Player>("warrior", 3, 4);
        Enemy owl = _ground.Put<Enemy>("owl", 6, 4);
        _ground.StepUntil(() => owl.IsVanished, maxSeconds: 8);
        owl.aiMachine.OnDisableAI();
        Assert.Equal((false, owl), (owl.IsVanished, owl.ThisGrid?.GridEntity));
    }

    [Fact]
    public void Its_legs_do_not_stop_between_two_steps()
    {
        _ground.Put<Player>("warrior", 0, 4);
        Enemy ghoul = _ground.Put<Enemy>("ghoul", 6, 4);
        _ground.StepUntil(() => ghoul.Animator.State.name == "Move", maxSeconds: 4);
        int rests = 0;
        for (bool wasWalking = true; ghoul.ThisGrid.x > 4; _ground.Step())
        {
            bool isWalking = ghoul.Animator.State.name == "Move";
            if (wasWalking && !isWalking)
                rests++;
            wasWalking = isWalking;
        }
        Assert.Equal(0, rests);
    }
}
