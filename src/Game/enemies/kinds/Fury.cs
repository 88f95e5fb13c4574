using Engine;

/// <summary>Turns red once a part of its health is gone, and is faster from then on.</summary>
public sealed class Fury : Component
{
    static readonly Color _red = new(1, 0.45f, 0.4f);

    /// <summary>It begins when so much of its health is left.</summary>
    public float healthPart = 0.5f;

    /// <summary>How much faster it moves and strikes, from 0 on.</summary>
    public float haste = 0.4f;

    /// <summary>It roars first, and the hero has so long to get ready.</summary>
    public float roarSeconds = 0.7f;

    bool _isFurious;

    Enemy Body => field ??= Object.Need<Enemy>();

    protected override void Enabled()
    {
        _isFurious = false;
        Body.HealthSystem.OnDamaged += Begin;
    }

    protected override void Disabled()
    {
        Body.HealthSystem.OnDamaged -= Begin;
        Body.AttributeSystem.RemoveAllModifiersFromSource(this);
    }

    void Begin(DamageInfo hit)
    {
        if (_isFurious || Body.CurrentHp < 1 || Body.HealthSystem.HealthRatio > healthPart)
            return;
        _isFurious = true;
        Body.BreakOff();
        Body.aiMachine.SetActionInProgress(false);
        Body.aiMachine.OnDisableAiTime(roarSeconds);
        Body.Animator.Play("Encounter");
        Body.TintTo(_red, roarSeconds);
        Body.AttributeSystem.AddActionSpeedModifier(new(haste, ModifierType.Percent, this, StatModifierLayer.Run));
    }
}
