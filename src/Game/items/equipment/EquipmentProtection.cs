/// <summary>
/// A piece whose protection was changed on the screen, until the server has spoken. The save keeps the old mark as
/// long.
/// </summary>
public sealed class EquipmentProtection
{
    string? _id;
    bool _now,
        _before;

    /// <summary>Whoever is about to use up pieces waits for it.</summary>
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
        return _before;
    }

    public bool Shown(string id, bool confirmed) => id == _id ? _now : confirmed;

    public bool Confirmed(EquipmentInstance piece) => piece.InstanceID == _id ? _before : piece.IsProtected;
}
