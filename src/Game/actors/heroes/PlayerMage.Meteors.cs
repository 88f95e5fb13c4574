using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>One meteor falls on each target. Karma for summons makes them stronger, or lets each fall twice.</summary>
public sealed partial class PlayerMage
{
    public const float KarmaDuplicateMageMeteorSpawnDelay = 0.2f;
    public const int MeteorBreakthroughTargetCount = 3;

    /// <summary>Duplicates from before the hero was last switched off are dropped.</summary>
    int _duplicateMageMeteorSpawnGeneration;

    protected override void LetGo(AttackData attack)
    {
        if (attack == breakthrough5Attack) FireMageMeteorWithSummonKarma(attack);
        else base.LetGo(attack);
    }

    void FireMageMeteorWithSummonKarma(AttackData attack)
    {
        Vector3 place = ThisGrid?.vector3Pos ?? new(Object.Position, 0);
        // Taken down first: a meteor can kill, and the dead would change the list.
        List<Vector3> places = attack.targetingModule?.FindTargets(new(Object, Object, place)) switch
        {
            { Positions: { } found } => [.. found],
            { Targets: { } found } => [.. found.Where(target => target is { IsAlive: true }).Select(target => new Vector3(target.Object.Position, 0))],
            _ => [],
        };
        if (places.Count == 0) return;
        List<AttackModifier>? ofThisCast = AttackSystem?.GetAttackInstance(attack)?.ConsumeOneTimeModifiers();
        foreach (Vector3 target in places) FireSingleMageMeteor(attack, target, isDuplicateSpawn: false, ofThisCast);
    }

    void FireSingleMageMeteor(AttackData attack, Vector3 place, bool isDuplicateSpawn, List<AttackModifier>? castOneTimeModifiers)
    {
        float strength = SummonKarmaPerformance.GetPerformanceMultiplier(AttributeSystem, isDuplicateSpawn);
        if (strength <= 0 || AttackSystem is not { } attacks) return;
        attacks.OnModuleSpawned += Scale;
        try
        {
            attacks.CreateModuleExecutor(attack, this, null, place, place, [.. castOneTimeModifiers ?? [], new(this, BonusType.PercentDamage, strength - 1)]);
        }
        finally { attacks.OnModuleSpawned -= Scale; }

        Vector2 ground = new(place.X, place.Y);
        Sfx.PlayAt(SfxId.Blessing_Meteor_Spawn, ground);
        if (attack.colliderData.colliderDelayTime > 0) After(attack.colliderData.colliderDelayTime, () => Sfx.PlayAt(SfxId.Blessing_Meteor_Land, ground));
        else Sfx.PlayAt(SfxId.Blessing_Meteor_Land, ground);
        if (!isDuplicateSpawn && SummonKarmaPerformance.ShouldSpawnDuplicate(AttributeSystem)) Run(Co_Duplicate(attack, place));

        void Scale(AttackInstance instance, ModuleExecutor meteor)
        {
            if (instance.Data == attack) (meteor.visual ?? meteor.Object).LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(strength);
        }
    }

    IEnumerator Co_Duplicate(AttackData attack, Vector3 place)
    {
        int generation = _duplicateMageMeteorSpawnGeneration;
        yield return Wait.Seconds(KarmaDuplicateMageMeteorSpawnDelay);
        if (generation == _duplicateMageMeteorSpawnGeneration && !IsDie) FireSingleMageMeteor(attack, place, isDuplicateSpawn: true, null);
    }
}
