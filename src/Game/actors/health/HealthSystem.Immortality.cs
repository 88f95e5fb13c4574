/// <summary>It is immortal while anybody asks for it.</summary>
public partial class HealthSystem
{
    public virtual bool IsImmortal => false;

    public void ApplyImmortal(float seconds) { }

    /// <summary>Ends it, whoever asked for it.</summary>
    public void ReleaseImmortal() { }
    public void SetCheatImmortal(bool enable) { }
}
