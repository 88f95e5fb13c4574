using Engine;

/// <summary>The dot on the codex: it has a reward, a story or a blessing that is new.</summary>
public sealed class CodexDot() : CampDot(CampPinTarget.Dictionary)
{
    protected override bool IsWaiting =>
        CodexNews.HasHeroDictionaryAttention() || CodexNews.HasUnseenBlessDictionaryEntry();

    protected override void Enabled()
    {
        Game.Own<HeroClaims>().Changed += Look;
        base.Enabled();
    }

    protected override void Disabled() => Game.Own<HeroClaims>().Changed -= Look;
}
