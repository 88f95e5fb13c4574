/// <summary>The dot on the passes: some pass has a reward to take.</summary>
public sealed class PassDot() : AskedDot(CampPinTarget.Pass, delaySeconds: 0.5f)
{
    /// <summary>Asks only once the camp has the button of the passes.</summary>
    protected override async Task<bool?> Ask() =>
        CampUnlocks.Has(CampUnlock.ThirdStage) ? await PassService.HasNewsAsync() : null;
}
