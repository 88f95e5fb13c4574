/// <summary>The hero's one way back into the run. Whoever declines it is defeated.</summary>
public sealed class ResurrectPopupUI : ConfirmPopupUI
{
    public float partOfHealth = 0.2f, safeSeconds = 2;

    public void Offer(Player hero) => Open("", "popup.revive", "", "popup.revive_ask", () =>
    {
        hero.Resurrect(Math.Max(1, (int)MathF.Ceiling(hero.MaxHp * partOfHealth)), safeSeconds);
        hero.PlayResurrectionEffect();
    }, hero.ForceKill);
}
