using Engine;

/// <summary>A light that calls from afar, as long as an altar still has something to give.</summary>
public sealed class AltarCall : Component
{
    public required SceneObject call;

    BlessingAltarController Altar => field ??= Object.Need<BlessingAltarController>();

    protected override void Update() => call.IsOn = Altar.IsCalling;
}
