using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>A bomb that sleeps until the hero comes next to it. Then it ticks for a second and explodes.</summary>
public sealed class TrapJerry : Trap
{
    const float FuseSeconds = 1,
        CriticalDamage = 1.5f;

    /// <summary>Seconds from the beginning of the fuse until the explosion is no longer seen.</summary>
    public float attackAnimDuration = 0.5f;

    public required AttackData attackData;

    /// <summary>The strength of the blast, as a part of the hero's health.</summary>
    public float maxHpFraction = 0.1f;

    float? _maxHpFractionOverride;
    Routine? _fuse;
    Picture _asleep = null!; // Set when it is created.

    /// <summary>The text that the player was told last.</summary>
    string? _told;

    /// <summary>Stepping on it is no worse than passing beside it, and red cells warn of the explosion.</summary>
    public override bool IsHarmless => true;

    protected override bool StandsUp => true;
    AttackSystem Attacks => field ??= Object.Need<AttackSystem>();

    /// <summary>
    /// Sets the strength of this one bomb. Must be called after it was placed, since placing it resets this.
    /// </summary>
    public void SetMaxHpFraction(float fraction) => _maxHpFractionOverride = fraction;

    public float ComputeDamage()
    {
        float fraction = _maxHpFractionOverride ?? maxHpFraction;
        return GameManager.Instance.ActivePlayer is { } hero ? fraction * hero.MaxHp : fraction;
    }

    public override bool CanTrigger(Character? character) =>
        !HasBeenTriggered && IsInCombat && base.CanTrigger(character);

    protected override void Created()
    {
        base.Created();
        _asleep = Look.sprite.picture!; // Its file names it.
        Attacks.Initialize(ComputeDamage, static () => 0, static () => CriticalDamage, null);
    }

    protected override void Update()
    {
        GameManager game = GameManager.Instance;
        if (HasBeenTriggered || ThisGrid is not { } cell || game.ActivePlayer is not { ThisGrid: { } stands } hero)
            return;
        TellWhatItDoes();
        if (Math.Abs(stands.x - cell.x) <= 1 && Math.Abs(stands.y - cell.y) <= 1 && !game.InGamePlayPauseCheck())
            TryTriggerEnter(hero);
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        // ResetTrap lets a bomb that is ticking be triggered again.
        _fuse?.Stop();
        _fuse = Run(Co_Explode());
    }

    protected override void OnTrapRuntimeReset() => _maxHpFractionOverride = null;

    /// <summary>A sleeping bomb looks like something that can be taken or broken, so a text says what it is.</summary>
    void TellWhatItDoes()
    {
        string? about =
            IsInCombat ? "trap.bomb"
            : OwnRoom is { HasLivingEnemies: false } ? "trap.bomb.calm"
            : null;
        if (about is null || about == _told)
            return;
        _told = about;
        Tell(about, _asleep);
    }

    IEnumerator Co_Explode()
    {
        Look.Warn();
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
            // The warning disappears even if the fight has ended and the bomb won't explode.
            foreach (Ref<SceneObject> cell in danger)
                Pool.Return(cell.Now);
            Look.Sleep();
        }
        if (!IsInCombat)
            yield break;
        Attacks.GenerateAttackTrigger(attackData, new(Object.Position, 0), default);
        Sfx.PlayAt(SfxId.World_Jerry_Explode, Object.Position);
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
