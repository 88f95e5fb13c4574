/// <summary>
/// A change of a piece's protection that the server hasn't confirmed yet. The screen shows the new mark, and the save
/// keeps the old one.
/// </summary>
public sealed class EquipmentProtection
{
    string? _id;
    bool _now,
        _before;

    /// <summary>Awaited before pieces are used up. Already completed when nothing is pending.</summary>
    public Task<bool> Saving { get; private set; } = Task.FromResult(true);

    public bool IsPending => _id is not null;

    public void Begin(EquipmentInstance piece, bool isProtected, Func<Task<bool>> save)
    {
        _id = piece.InstanceID;
        _now = isProtected;
        _before = piece.IsProtected;
        piece.SetProtected(isProtected);
        Saving = save();
    }

    /// <returns>What the mark was before.</returns>
    public bool End()
    {
        _id = null;
        // Replaced, since a failed task would fail again for everybody who awaits it later.
        Saving = Task.FromResult(true);
        return _before;
    }

    public bool Shown(string id, bool confirmed) => id == _id ? _now : confirmed;

    public bool Confirmed(EquipmentInstance piece) => piece.InstanceID == _id ? _before : piece.IsProtected;
}
