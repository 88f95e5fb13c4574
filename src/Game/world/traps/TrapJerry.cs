using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>A bomb that sleeps until a hero comes next to it. Then it ticks for a second, and is gone.</summary>
public sealed class TrapJerry : Trap
{
    const float FuseSeconds = 1,
        CriticalDamage = 1.5f;

    /// <summary>How long its blow is seen, with the second of the fuse.</summary>
    public float attackAnimDuration = 0.5f;

    public AttackData? attackData;

    /// <summary>The part of the hero's health that the blast is as strong as.</summary>
    public float maxHpFraction = 0.1f;

    float? _maxHpFractionOverride;
    AttackSystem? _attackSystem;
    Routine? _fuse;

    protected override bool StandsUp => true;

    protected override void Created()
    {
        base.Created();
        _attackSystem = Object.Get<AttackSystem>() ?? Object.Add(new AttackSystem());
        _attackSystem.Initialize(ComputeDamage, static () => 0, static () => CriticalDamage, null);
        // So its blast spares enemies.
        _attackSystem.ChangeFaction(Faction.Enemy);
    }

    /// <summary>Until it is back in the pool. Call it once it lies on its cell.</summary>
    public void SetMaxHpFraction(float fraction) => _maxHpFractionOverride = fraction;

    public float ComputeDamage()
    {
        float fraction = _maxHpFractionOverride ?? maxHpFraction;
        return GameManager.Instance.ActivePlayer is { } hero ? fraction * hero.MaxHp : fraction;
    }

    public override bool CanTrigger(Character? character) =>
        !HasBeenTriggered && IsInCombat && base.CanTrigger(character);

    protected override void Update()
    {
        GameManager game = GameManager.Instance;
        if (
            HasBeenTriggered
            || !IsArmed
            || ThisGrid is not { } cell
            || game.ActivePlayer is not { ThisGrid: { } stands } hero
        )
            return;
        if (Math.Abs(stands.x - cell.x) <= 1 && Math.Abs(stands.y - cell.y) <= 1 && !game.InGamePlayPauseCheck())
            TryTriggerEnter(hero);
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        _fuse?.Stop();
        _fuse = Run(Co_Explode());
    }

    protected override void OnTrapRuntimeReset()
    {
        _fuse?.Stop();
        _maxHpFractionOverride = null;
        Look?.Sleep();
    }

    protected override void OnTrapDisabled() => _fuse?.Stop();

    IEnumerator Co_Explode()
    {
        Look?.Warn();
        Sfx.PlayAt(SfxId.World_Jerry_Ready, Object.Position);
        List<Ref<SceneObject>> danger = WarnCells();
        double end = Clock.Time + FuseSeconds;
        try
        {
            while (IsInCombat && !Clock.IsOver(end))
                yield return null;
        }
        finally
        {
            // Nobody need fear a blast that won't come.
            foreach (Ref<SceneObject> cell in danger)
                Pool.Return(cell.Now);
            Look?.Sleep();
        }
        if (!IsInCombat)
            yield break;
        if (attackData is { } blast && _attackSystem is { } attacks)
        {
            attacks.GenerateAttackTrigger(blast, new(Object.Position, 0), default);
            Sfx.PlayAt(SfxId.World_Jerry_Explode, Object.Position);
        }
        if (attackAnimDuration > FuseSeconds)
            yield return Wait.Seconds(attackAnimDuration - FuseSeconds);
        Remove();
    }

    List<Ref<SceneObject>> WarnCells()
    {
        List<Ref<SceneObject>> shown = [];
        foreach (Grid cell in new CellSquare(ThisGrid, 1))
            shown.Add(DangerArea.Show(cell, FuseSeconds));
        return shown;
    }
}
