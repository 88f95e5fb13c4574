using System.Numerics;

/// <summary>The small numbers that fly up from whoever is hit or healed.</summary>
public partial class DamageNumberManager : Singleton<DamageNumberManager>
{
    public virtual void ShowNumber(DamageNumberRequest request) { }

    /// <summary>One number. Without a motion of its own it moves as its style does.</summary>
    public readonly record struct DamageNumberRequest(Vector3 WorldPosition, int Value, DamageNumberStyle Style, DamageNumberSymbol Symbol = DamageNumberSymbol.None,
        bool AppendShieldIcon = false, bool ForceShow = false, float AdditionalYOffset = 0, DamageNumberMotion MotionSettings = default);
}

public enum DamageNumberStyle
{
    Normal = 0,
    Critical = 1,
    Pink = 2,
    Cyan = 3,
    Lime = 4,
    Purple = 5,
    Yellow = 6,
    PlayerDamage = 7,
    Heal = 8,
    Shield = 9,
}

public enum DamageNumberSymbol
{
    None = 0,
    Plus = 1,
    Minus = 2,
}

/// <summary>Heights and ranges in cells, times in seconds.</summary>
public readonly record struct DamageNumberMotion(float JumpHeight, float JumpDuration, float HorizontalRange, float PopScale, float PopDuration, float FadeDuration);
