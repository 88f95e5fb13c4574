/*
 * Gives the hero lasting blessings and reads the values they change: attack, critical hits, sight,
 * size and health. Most tests take the usual value first, change what the blessing depends on,
 * such as gold, karma or the number of enemies, and compare. Several then remove the blessing,
 * since it must take back its own share and leave what others have added. _flashes counts
 * activations for the blessings that announce themselves.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that change the hero for as long as it has them.</summary>
public sealed class StrengthBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    int _flashes;

    public StrengthBlessingTests() => Events.OnBlessingEffectActivated += _ => _flashes++;

    Player Hero => _game.Hero;
    HealthSystem Health => Hero.HealthSystem;
    AttributeSystem Stats => Hero.AttributeSystem;
    EventManager Events => _game.Driver.Manager<EventManager>();
    ItemManager Items => _game.Driver.Manager<ItemManager>();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Blinders_trade_sight_for_strength()
    {
        float usual = _game.Stat(StatType.Attack);
        BlessInstance blinders = _game.Give(new BlindersBuff(), (Power, 0.2f), (Scale, -0.4f));
        // Scale is added to a multiplier of 1, so -0.4 leaves 0.6 of the sight.
        Assert.Equal((usual * 1.2f, 0.6f), (_game.Stat(StatType.Attack), PlayerVisionModifiers.For(Hero).Multiplier));
        _game.Owned.RemoveBlessing(blinders.InstanceID);
        Assert.Equal((usual, 1), (_game.Stat(StatType.Attack), PlayerVisionModifiers.For(Hero).Multiplier));
    }

    [Fact]
    public void What_is_thrown_is_doubled_and_enlarged_beside_what_others_do()
    {
        // These 0.1 belong to another owner. Each blessing adds 0.2 to them, and its removal must
        // lead back to 0.1 and not to 0. Thrown rounds because sums of such floats are not exact.
        Stats.Tune(this, tuning => (tuning.ProjectileDuplicateChance, tuning.ProjectileScaleBonus) = (0.1f, 0.1f));
        BlessInstance slingshot = _game.Give(new DoubleSlingshotBuff(), (Chance, 0.2f)),
            spray = _game.Give(new EnlargementSprayBuff(), (Scale, 0.2f));
        Assert.Equal((0.3f, 0.3f), Thrown());
        _game.Owned.RemoveBlessing(slingshot.InstanceID);
        _game.Owned.RemoveBlessing(spray.InstanceID);
        Assert.Equal((0.1f, 0.1f), Thrown());

        (float, float) Thrown() =>
            (MathF.Round(Stats.ProjectileDuplicateChance, 3), MathF.Round(Stats.ProjectileScaleBonus, 3));
    }

    [Fact]
    public void False_blood_follows_the_karma_and_tells_only_of_a_new_height()
    {
        float usual = _game.Stat(StatType.CriticalDamage);
        _game.Give(new FalseBloodBuff(), (Power, 0.05f));
        // The bonus follows the level both ways, 0.05 for each, but a flash comes only above the
        // highest level so far: 3, 4 and 5 flash, while the return to 4 does not.
        foreach ((int level, int flashes) in (ReadOnlySpan<(int, int)>)[(3, 1), (4, 2), (3, 2), (4, 2), (5, 3), (0, 3)])
        {
            _game.Save.Runtime.karmaLevelPoints = level;
            _game.Driver.Manager<KarmaManager>().NotifyKarmaChanged();
            Assert.Equal((usual + level * 0.05f, flashes), (_game.Stat(StatType.CriticalDamage), _flashes));
        }
    }

    [Fact]
    public void A_hunter_wakes_among_many_enemies()
    {
        float usual = _game.Stat(StatType.CriticalRate);
        _game.Give("hunters-instinct", (Scale, 3));
        // Scale is the least number of enemies. Going from 3 to 5 neither raises the bonus nor
        // wakes the hunter again, so one flash is counted in all.
        foreach ((int alive, int bonus) in (ReadOnlySpan<(int, int)>)[(2, 0), (3, 20), (5, 20), (2, 0)])
        {
            Events.OnEnemyCountChanged?.Invoke(alive);
            Assert.Equal(usual + bonus, _game.Stat(StatType.CriticalRate), 0.01f);
        }
        Assert.Equal(1, _flashes);
    }

    [Fact]
    public void A_full_purse_makes_strong_and_an_empty_one_too()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give("nouveau-riche", (Power, 5));
        _game.Give(new PassionBuff(), (Power, 0.2f));
        // The purse starts empty, and the amounts below add up to 0, 4 and 123. Each full 5 gold
        // give 1%, so 4 give nothing and 123 give 24%. The other blessing's 20% counts only at 0
        // gold.
        Items.SpendGold(Items.Gold);
        foreach ((int gold, float bonus) in (ReadOnlySpan<(int, float)>)[(0, 0.2f), (4, 0), (119, 0.24f)])
        {
            Items.AddGold(gold);
            Assert.Equal(usual * (1 + bonus), _game.Stat(StatType.Attack), 0.51f);
        }
    }

    [Fact]
    public void A_peanut_makes_small_but_never_turns_anybody_round()
    {
        SceneObject figure = Hero.ChildTransform;
        Vector2 usual = figure.LocalScale;
        BlessInstance peanut = _game.Give(new ShrinkingPeanutBuff(), (Scale, 20), (Power, 0.06f));
        // A negative x is how the figure looks the other way. The upgrade applies the blessing
        // again, which must keep that sign and must not shrink twice: 0.8 of the usual size, not
        // 0.64.
        figure.LocalScale *= new Vector2(-1, 1);
        peanut.NotifyGradeUpgraded();
        Assert.Equal(usual * new Vector2(-0.8f, 0.8f), figure.LocalScale);
        _game.Owned.RemoveBlessing(peanut.InstanceID);
        Assert.True(Vector2.Distance(usual * new Vector2(-1, 1), figure.LocalScale) < 0.001f);
    }

    [Fact]
    public void Of_two_rings_one_may_go_and_the_other_still_caps()
    {
        BlessInstance ring = _game.Give(new BerserkersRingBuff(), (Power, 0.3f));
        _game.Give(new BerserkersRingBuff(), (Power, 0.3f));
        _game.Owned.RemoveBlessing(ring.InstanceID);
        bool wasOverHalf = false;
        // Listens to each change, because health that rose above the half and was cut back
        // afterwards would not show in the final numbers.
        Health.OnHealthChanged += (now, _, most) => wasOverHalf |= now > (most + 1) / 2;
        Stats.SetBaseStat(StatType.Hp, 1000);
        Stats.ForceRecalculate();
        Assert.Equal((1000, 500, false), (Health.MaxHp, Health.CurrentHp, wasOverHalf));
    }

    [Fact]
    public void A_berserker_never_has_more_than_half_of_its_life()
    {
        // Half is rounded up: 101 would give 51.
        int most = Health.MaxHp,
            half = (most + 1) / 2;
        BlessInstance ring = _game.Give(new BerserkersRingBuff(), (Power, 0.35f));
        Assert.Equal(half, Health.CurrentHp);
        Health.SetCurrentHealth(half - 5, 0);
        Health.Heal(30);
        Assert.Equal(half, Health.CurrentHp);
        Health.SetCurrentHealth(most, 0);
        Assert.Equal(half, Health.CurrentHp);
        // Twenty more at the top raise the cap by ten, and health that stood at the cap rises with
        // it: with 100 it goes from 50 to 60.
        Stats.AddModifier(StatType.Hp, new(20, ModifierType.Const, this, StatModifierLayer.Run));
        Stats.ForceRecalculate();
        Assert.Equal(half + 10, Health.CurrentHp);
        _game.Owned.RemoveBlessing(ring.InstanceID);
        Health.RestoreFullHealth();
        Assert.Equal(most + 20, Health.CurrentHp);
    }
}
