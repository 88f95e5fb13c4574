using System.Reflection;

/// <summary>What a karma card costs, for some floors. Each time it strikes, a copy of its record does it, so what it remembers is its own.</summary>
public abstract class KarmaNegativeEffect : KarmaCardEffect
{
    /// <summary>As long as it lasts, every enemy is an elite.</summary>
    public virtual bool ForcesElites => false;

    public KarmaNegativeEffect Copy()
    {
        // A plain copy would share the lists that the record began with.
        var copy = (KarmaNegativeEffect)Activator.CreateInstance(GetType())!; // Content makes them in the same way.
        foreach (FieldInfo field in GetType().GetFields()) field.SetValue(copy, field.GetValue(this));
        copy.Name = Name;
        return copy;
    }
}
