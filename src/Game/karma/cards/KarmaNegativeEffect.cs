using System.Reflection;
using Audio.SFX;
using Engine;

/// <summary>What a karma card costs, for some floors. Each time it strikes, a copy of its record does it, so what it remembers is its own.</summary>
public abstract class KarmaNegativeEffect : KarmaCardEffect
{
    /// <summary>Appears over whoever it strikes, so that nobody wonders what that was.</summary>
    public Picture? sign;

    double _nextSign;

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

    /// <summary>It has just struck that one.</summary>
    public void ShowOn(Character struck)
    {
        CurseSign.Show(sign, struck);
        Sfx.PlayAt(SfxId.UI_KarmaSmoke, struck.Object.Position);
    }

    /// <summary>For what it would otherwise tell many times a second.</summary>
    public void ShowNowAndThen(Character struck)
    {
        const float SecondsBetween = 1.5f;
        if (!struck.Clock.IsOver(_nextSign)) return;
        _nextSign = struck.Clock.Time + SecondsBetween;
        ShowOn(struck);
    }

    /// <summary>Always the same choice for an offer, however often it is answered.</summary>
    protected IChance Draws => KarmaManager.InstanceOrNone is { } karma && karma.TryCreateDeterministicEffectRandom(EffectId, out IChance? same) ? same : Game.Of<IChance>();
}
