using Engine;

/// <summary>
/// A trap that occupies its cell and fires again and again, even when nobody is there. No trap of this game is one:
/// those that shoot are <see cref="TrapLauncher"/>s, which rest when there is no fight.
/// </summary>
public abstract class InstalledTrap : GridEntity
{
    public bool startActive = true;
    public bool blocksMovement = true;

    /// <summary>Seconds between two shots.</summary>
    public float fireCooldown = 1.5f;

    /// <summary>The trap is switched on and fires.</summary>
    public new bool IsActive { get; private set; }
    public float CooldownRemaining { get; private set; }
    public float FireCooldown => fireCooldown;

    public override bool Initialize(Grid? newGrid)
    {
        if (newGrid is null || !base.Initialize(newGrid))
            return false;
        SetActive(startActive);
        OnTrapInstalled(newGrid);
        return true;
    }

    public void SetActive(bool active)
    {
        if (active == IsActive)
            return;
        IsActive = active;
        CooldownRemaining = 0;
        if (active)
            OnActivated();
        else
            OnDeactivated();
    }

    /// <summary>Fires at once, if the trap is active.</summary>
    public void ForceFire()
    {
        if (!IsActive)
            return;
        ResetCooldown();
        Shoot();
    }

    public void ResetCooldown() => CooldownRemaining = 0;

    public override bool BlocksMovement(MovementType moveType) => blocksMovement;

    public override bool GridClear()
    {
        OnTrapRemoved();
        return base.GridClear();
    }

    protected override void Update()
    {
        if (!IsActive)
            return;
        if (CooldownRemaining > 0)
            CooldownRemaining -= Clock.Delta;
        else if (CanFire())
            Shoot();
    }

    protected virtual bool CanFire() => true;

    protected virtual void OnTrapInstalled(Grid grid) { }

    protected virtual void OnActivated() { }

    protected virtual void OnDeactivated() { }

    protected virtual void OnFired() { }

    protected virtual void OnTrapRemoved() { }

    protected abstract void Fire();

    void Shoot()
    {
        Fire();
        CooldownRemaining = Math.Max(0, fireCooldown);
        OnFired();
    }
}
