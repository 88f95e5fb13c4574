using Engine;

/// <summary>What a number beside the fight is called. <see cref="NumberNames"/> says it.</summary>
public sealed class NumberName : Component
{
    public TextRecord? stat;

    public Area Area => Object.Need<Box>().AreaOnCanvas;
}
