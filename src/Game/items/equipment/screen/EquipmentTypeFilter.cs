using Engine;

/// <summary>The four kinds of equipment, one of which can stand out in the bag.</summary>
public sealed class EquipmentTypeFilter : Component
{
    /// <summary>Lies all around the panel; a tap closes it.</summary>
    public required Button equipTypeClose;

    /// <summary>In the order of <see cref="EquipmentType"/>.</summary>
    public required Button[] types;
    public required Picture[] signs;

    /// <summary>The kind that stands out in the bag; null for all.</summary>
    public EquipmentType? Type { get; private set; }

    /// <summary>Also raised when the same kind is chosen again.</summary>
    public event Action? Chosen;

    public Picture SignOf(EquipmentType type) => signs[(int)type];

    public void Toggle() => Object.IsOn = !Object.IsOn;

    public void Close() => Object.IsOn = false;

    /// <summary>Switches the filter off.</summary>
    public void Reset()
    {
        Type = null;
        Close();
    }

    public void Choose(EquipmentType? type)
    {
        Type = type;
        Close();
        Chosen?.Invoke();
    }

    protected override void Created()
    {
        equipTypeClose.Authored += Close;
        for (int i = 0; i < types.Length; i++)
        {
            var type = (EquipmentType)i;
            types[i].Authored += () => Choose(type);
        }
    }
}
