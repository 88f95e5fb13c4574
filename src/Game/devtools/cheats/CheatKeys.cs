using Engine;

/// <summary>Each page has its key. Only who may open the panel has this.</summary>
public sealed class CheatKeys : Component
{
    protected override void Created()
    {
        foreach (CategoryEntry entry in CategoryEntry.All)
            if (entry.Key != Key.None) Game.Of<Input>().Add(this, entry.Label, entry.Key).Pressed += () => CheatManager.InstanceOrNone?.SetActiveCategory(entry.Category);
    }
}
