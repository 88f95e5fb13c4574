using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Brings summons into play, as strong and as large as karma makes them, and some of them twice.</summary>
/// <param name="source">The owner of the summons: a blessing, or the hero himself.</param>
public sealed class Summoner(Player hero, object source)
{
    public const float SecondsToDuplicate = 0.2f;

    int _generation;

    /// <param name="strength">The damage as a multiple of the usual one.</param>
    public delegate void Summon(float strength, bool isDuplicate);

    /// <param name="target">
    /// The duplicate comes a moment later, and only if this target is still alive. Null for summons without a target.
    /// </param>
    public void Bring(Summon summon, Character? target = null)
    {
        Bring(summon, isDuplicate: false);
        if (hero.IsActive && SummonKarmaPerformance.ShouldSpawnDuplicate(hero.AttributeSystem))
            hero.Run(Co_Duplicate(summon, target));
    }

    /// <summary>As <see cref="Bring(Summon, Character?)"/>, but the duplicate comes at the same moment.</summary>
    public void BringAtOnce(Summon summon)
    {
        Bring(summon, isDuplicate: false);
        if (SummonKarmaPerformance.ShouldSpawnDuplicate(hero.AttributeSystem))
            Bring(summon, isDuplicate: true);
    }

    /// <summary>Drops all duplicates that are still to come.</summary>
    public void CleanUp() => _generation++;

    /// <summary>Summons something that flies or walks from one place to another with its attack.</summary>
    /// <param name="power">The damage that its source adds: 0.2 is 20 % more.</param>
    public void Send(
        AttackData attack,
        float strength,
        Vector3 from,
        Vector3 to,
        SceneObject? target = null,
        float power = 0,
        IEnumerable<AttackModifier>? more = null,
        GridEntity? origin = null
    ) =>
        Begin(attack, strength, attacks =>
            attacks.CreateModuleExecutor(attack, origin, target, to, from, [.. more ?? [], DamageOf(strength, power)])
        );

    /// <summary>Summons something with an attack that chooses its own target, unless targets are given.</summary>
    public void Use(AttackData attack, float strength, TargetingResult? targets = null, float power = 0) =>
        Begin(attack, strength, attacks => attacks.GenerateAttack(attack, hero, DamageOf(strength, power), targets));

    AttackModifier DamageOf(float strength, float power) =>
        new(source, BonusType.PercentDamage, (1 + power) * strength - 1);

    void Begin(AttackData attack, float strength, Action<AttackSystem> begin)
    {
        hero.AttackSystem.Watch(
            attack,
            () => begin(hero.AttackSystem),
            summoned => summoned.visual.LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(strength)
        );
    }

    void Bring(Summon summon, bool isDuplicate)
    {
        float strength = SummonKarmaPerformance.GetPerformanceMultiplier(hero.AttributeSystem, isDuplicate);
        if (strength > 0)
            summon(strength, isDuplicate);
    }

    IEnumerator Co_Duplicate(Summon summon, Character? target)
    {
        int generation = _generation;
        Ref<Character> meant = target;
        yield return Wait.Seconds(SecondsToDuplicate);
        if (
            generation == _generation
            && !hero.IsDie
            && (target is null || meant.Now is { Object.IsActive: true, IsDie: false })
        )
            Bring(summon, isDuplicate: true);
    }
}
