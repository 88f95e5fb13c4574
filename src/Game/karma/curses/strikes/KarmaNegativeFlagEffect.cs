/// <summary>Only sets a flag on the hero. What the curse is about, such as healing, asks for that flag.</summary>
public abstract class KarmaNegativeFlagEffect(KarmaNegativeFlag flag) : KarmaNegativeEffect
{
    public override void Begin(WorkingCard card)
    {
        KarmaNegativeRuntimeState curses = KarmaNegativeRuntimeState.For(card.Hero);
        card.Listen(() => curses.Add(card, flag), () => curses.Remove(card));
        if (card.IsNew)
            card.ShowOn(card.Hero);
    }
}
