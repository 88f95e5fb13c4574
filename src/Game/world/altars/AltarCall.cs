using Engine;

/// <summary>Lights up an altar that still has its blessing, so that it is seen from afar.</summary>
public sealed class AltarCall : Component
{
    public required SceneObject call;

    BlessingAltarController Altar => field ??= Object.Need<BlessingAltarController>();

    protected override void Update() => call.IsOn = Altar.IsCalling;
}
