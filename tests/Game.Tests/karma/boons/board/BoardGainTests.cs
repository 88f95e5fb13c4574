using Xunit;
using static BlessTag;

/// <summary>Gains that follow the board of blessings.</summary>
public sealed class BoardGainTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Lines_empty_slots_and_a_full_board_without_a_line_each_have_their_gain()
    {
        float usual = _game.Stat(StatType.Attack);
        var perLine = new KarmaPositiveAttackPerBingoLineEffect { percentPerBingoLine = 0.5f };
        var perEmpty = new KarmaPositiveAttackPerEmptyBlessingSlotEffect { percentPerEmptySlot = 0.1f };
        var full = new KarmaPositiveAttackOnFullNoBingoNoCurseEffect { bonusAttackPercent = 1 };
        Check(perEmpty, 1.9f);
        for (int slot = 0; slot < 3; slot++)
            _game.Lay(slot, Power);
        Check(perLine, 1.5f);
        Check(perEmpty, 1.6f);
        _game.Owned.ClearAllArtifacts(clearDictionary: true);
        _game.Board.UpdateBoardState(new BlessInstance?[3, 3]);
        Check(full, 1);
        BlessTag[] tags = [Power, Time, Power, Power, Time, Power, Time, Power, Time];
        full.Apply(_game.Hero);
        for (int slot = 0; slot < tags.Length; slot++)
            _game.Lay(slot, tags[slot]);
        Assert.Equal(usual * 2, _game.Stat(StatType.Attack), 0.51f);
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        full.CleanUp(_game.Hero);

        void Check(KarmaPositiveEffect gain, float times)
        {
            gain.Apply(_game.Hero);
            Assert.Equal(usual * times, _game.Stat(StatType.Attack), 0.51f);
            gain.CleanUp(_game.Hero);
            Assert.Equal(usual, _game.Stat(StatType.Attack));
        }
    }

    [Fact]
    public void Only_a_line_in_which_all_match_everything_makes_quick()
    {
        float usual = _game.Stat(StatType.MoveSpeed);
        var gain = new KarmaPositiveOblivionBingoActionSpeedEffect { speedBonus = 0.3f };
        gain.Apply(_game.Hero);
        for (int slot = 0; slot < 3; slot++)
            _game.Lay(slot, Power);
        Assert.Equal(usual, _game.Stat(StatType.MoveSpeed));
        KarmaPositiveRandomBlessingToOblivionEffect.Convert(_game.Hero, static all => all);
        Assert.Equal(usual * 1.3f, _game.Stat(StatType.MoveSpeed), 0.001f);
        Assert.Equal(0.3f, KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent);
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(usual, _game.Stat(StatType.MoveSpeed));
        Assert.Equal(0, KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent);
        gain.CleanUp(_game.Hero);
    }

    [Fact]
    public void Lost_blessings_count_for_the_rest_of_the_run()
    {
        float usual = _game.Stat(StatType.Attack);
        var gain = new KarmaPositiveAttackOnBlessingDestroyedEffect { attackPercentPerRemoval = 0.25f };
        gain.Apply(_game.Hero);
        BlessInstance first = _game.Lay(0, Power),
            second = _game.Lay(1, Time);
        _game.Owned.RemoveBlessing(first.InstanceID);
        _game.Owned.RemoveBlessing(second.InstanceID);
        Assert.Equal(
            (usual * 1.5f, 2),
            (_game.Stat(StatType.Attack), _game.Save.Runtime.karmaBlessingDestroyedAttackStacks)
        );
        gain.CleanUp(_game.Hero);
        KarmaRuntimeModifiers.Reset();
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        gain.Apply(_game.Hero); // The run goes on.
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void The_merged_attack_follows_the_heros_own()
    {
        Player hero = _game.Hero;
        AttackData own = hero.normalAttack,
            other = _game.Driver.Content.Get<AttackData>("nova");
        var gain = new KarmaPositiveMeleeToAoEDamageEffect
        {
            areaNormalAttack = _game.Driver.Content.Get<AttackData>("wide-blow"),
        };
        gain.Apply(hero);
        Assert.Equal(
            (own.damageRate, 2.8f, true),
            (
                hero.normalAttack.damageRate,
                hero.normalAttack.colliderData.colliderRange,
                hero.IsNormalAttackData(hero.normalAttack)
            )
        );
        hero.normalAttack = other;
        _game.Driver.Manager<KarmaManager>().RefreshMergeAfterNormalAttackRebound(hero);
        Assert.Equal(other.damageRate, hero.normalAttack.damageRate);
        Assert.NotSame(other, hero.normalAttack);
        gain.CleanUp(hero);
        Assert.Same(other, hero.normalAttack);
    }

    [Fact]
    public void A_mage_made_anew_in_the_middle_of_a_run_gets_her_own_attack_back()
    {
        PlayerMage hero = _game.Driver.PutHero<PlayerMage>("mage", level: 0);
        AttackData own = hero.normalAttack;
        var gain = new KarmaPositiveMeleeToAoEDamageEffect
        {
            areaNormalAttack = _game.Driver.Content.Get<AttackData>("wide-blow"),
        };
        gain.Apply(hero);
        hero.PlayerInitializeFromRuntime(hero.ThisGrid, preserveCombatVitals: true);
        Assert.NotSame(own, hero.normalAttack);
        gain.CleanUp(hero);
        Assert.Same(own, hero.normalAttack);
        Assert.NotNull(hero.AttackSystem.GetAttackInstance(own));
    }
}
