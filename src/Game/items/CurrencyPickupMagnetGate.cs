using Engine;

/// <summary>
/// Decides whether an item flies to the hero as soon as it has landed. Some items only do so while a condition holds,
/// such as a running event. That condition is their gate.
/// </summary>
public static class CurrencyPickupMagnetGate
{
    public static bool ShouldAutoMagnet(Item? item) =>
        item is { autoMagnetOnDrop: true }
        && (string.IsNullOrWhiteSpace(item.magnetGateId) || Game.Own<Gates>().IsOpen(item.magnetGateId));

    /// <summary>Replaces an older condition of the same gate.</summary>
    public static void Register(string gateId, Func<bool> isOpen) => Game.Own<Gates>().Add(gateId, isOpen);

    public static class GateIds
    {
        public const string ShellEventMonsterDrop = "shell_event_monster_drop";
    }

    sealed class Gates
    {
        readonly Dictionary<string, Func<bool>> _gates = new(StringComparer.Ordinal);

        public void Add(string id, Func<bool> isOpen) => _gates[id] = isOpen;

        public bool IsOpen(string id) => _gates.TryGetValue(id, out Func<bool>? isOpen) && isOpen();
    }
}
