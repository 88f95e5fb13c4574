/// <summary>How a modifier changes a stat.</summary>
public enum ModifierType
{
    /// <summary>A flat amount.</summary>
    Const = 0,

    /// <summary>A fraction of the base: 0.05 is 5 %.</summary>
    Percent = 1,
}
