using Engine;

/// <summary>
/// On a button that spends something or agrees to it. Nobody buys what he hasn't seen: a press that comes together with
/// its screen was meant for what was there before, and a key that only goes on doesn't press it.
/// </summary>
public sealed class Spends : Component
{
    internal const float UnseenSeconds = 0.4f;

    protected override void Enabled() =>
        Object
            .Get<Button>()
            ?.DeafUntil = (Object.GetInParents<PopupUI>()?.CameAt ?? double.NegativeInfinity) + UnseenSeconds;
}
