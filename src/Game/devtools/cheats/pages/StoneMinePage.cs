using Engine;

/// <summary>Pickaxes and floors of the hidden mine, given by the server.</summary>
public sealed class StoneMinePage : CheatPage
{
    const string Reason = "cheat";

    static readonly IReadOnlyList<int> _pickaxes = [1, 10, 60], _floors = [1, 10, 100];

    public override CheatCategory Category => CheatCategory.StoneMine;

    public override void Write(CheatPanel panel)
    {
        if (panel.Grants("cheat.mine.pickaxes", _pickaxes) is > 0 and var pickaxes) HiddenMineLocalState.TryAddGoldenPickaxeAsync(pickaxes, Reason).Watch("giving pickaxes");
        if (panel.Grants("cheat.mine.floors", _floors) is > 0 and var floors) HiddenMineLocalState.TryAdvanceFloorAsync(floors, Reason).Watch("going down in the mine");
    }
}
