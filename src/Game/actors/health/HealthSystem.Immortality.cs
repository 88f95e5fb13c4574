/// <summary>It is immortal while anybody asks for it.</summary>
public partial class HealthSystem
{
    double _immortalUntil = double.NegativeInfinity;
    bool _cheatImmortal;

    public virtual bool IsImmortal => _cheatImmortal || !Clock.IsOver(_immortalUntil);

    /// <summary>In game time. The longest wish counts.</summary>
    public void ApplyImmortal(float seconds) => _immortalUntil = Math.Max(_immortalUntil, Clock.Time + seconds);

    /// <summary>Ends it, whoever asked for it.</summary>
    public void ReleaseImmortal() => (_immortalUntil, _cheatImmortal) = (double.NegativeInfinity, false);

    public void SetCheatImmortal(bool enable) => _cheatImmortal = enable;
}
