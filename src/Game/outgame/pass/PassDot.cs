/// <summary>A pass has a reward to take.</summary>
public sealed class PassDot() : AskedDot(CampPinTarget.Pass, delaySeconds: 0.5f)
{
    /// <summary>Whoever has no door to them yet needn't ask.</summary>
    protected override async Task<bool?> Ask() =>
        CampUnlocks.Has(CampUnlock.ThirdStage) ? await PassService.HasNewsAsync() : null;
}
