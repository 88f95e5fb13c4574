using Engine;

/// <summary>The catalog of conditions is there as soon as somebody asks.</summary>
public partial class DataManager
{
    ConditionDatabase? _conditions;

    public ConditionDatabase? ConditionDB
    {
        get => _conditions ??= Game.Find<Content>() is { } content ? new(content.All<ConditionDatabase.Entry>()) : null;
        set => _conditions = value;
    }
}
