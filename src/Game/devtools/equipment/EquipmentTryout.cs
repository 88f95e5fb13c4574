using Engine;

/// <summary>A piece of equipment to be tapped.</summary>
public sealed class EquipmentTryout : Component
{
    public required Image frame, icon;
    public required Text steps;
    public required Box keep;
    /// <summary>From the plainest on.</summary>
    public required Picture[] frames;

    public event Action<EquipmentInstance?>? Tapped;

    EquipmentInstance? _piece;

    /// <param name="piece">Null for an empty place.</param>
    /// <param name="more">Read below it.</param>
    public void Show(EquipmentInstance? piece, string more = "")
    {
        _piece = piece;
        frame.Object.IsOn = icon.Object.IsOn = piece is not null;
        keep.Object.IsOn = piece is { IsProtected: true };
        steps.Value = piece is null ? more : new string('★', piece.Data.tier) + more;
        if (piece is null) return;
        frame.picture = frames[Math.Min((int)piece.CurrentRarity, frames.Length - 1)];
        icon.picture = piece.Data.itemIcon;
    }

    protected override void Created() => Object.Get<Button>()!.Clicked += () => Tapped?.Invoke(_piece); // Its file gives it one.
}
