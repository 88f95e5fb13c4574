/// <summary>What always lies over the game. So far its lights answer nobody.</summary>
public partial class FixedCanvasManager : Singleton<FixedCanvasManager>
{
    public void SetHpAlertActive(bool active) { }
    public void FlashHitEffectDamage() { }
    public void FlashHitEffectHeal() { }
    public void FlashHitEffectShieldRecover() { }
}
