using Engine;

/// <summary>A light that calls from afar, as long as an altar still has something to give.</summary>
public sealed class AltarCall : Component
{
    public required SceneObject call;

    BlessingAltarController? _altar;

    protected override void Created() => _altar = Object.Get<BlessingAltarController>();

    protected override void Update() => call.IsOn = _altar is { IsCalling: true };
}
