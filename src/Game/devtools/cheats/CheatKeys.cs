using Engine;

/// <summary>
/// The keys that open pages of the developer panel, and the stones. Players don't have this component.
/// </summary>
public sealed class CheatKeys : Component
{
    internal const Key Stones = Key.F10;

    protected override void Created()
    {
        foreach (CategoryEntry entry in CategoryEntry.All)
            if (entry.Key != Key.None)
                Game.Of<Input>().Add(this, entry.Label, entry.Key).Pressed += () =>
                    CheatManager.Instance.SetActiveCategory(entry.Category);
        Game.Of<Input>().Add(this, "stones", Stones).Pressed += OpenStones;
    }

    // The title has no popups.
    internal static void OpenStones() => PopupCanvasManager.InstanceOrNone?.OpenStoneUI();
}
