using Engine;

public sealed class KarmaPositiveHealOnCurseCleansedEffect : KarmaPositiveHealEffect
{
    Ref<Player> _boundPlayer;

    public override void Apply(Player player)
    {
        _boundPlayer = player;
        EventManager.Instance.OnCursedSlotCleansed += Hear;
    }

    public override void CleanUp(Player player)
    {
        EventManager.Instance.OnCursedSlotCleansed -= Hear;
        base.CleanUp(player);
    }

    void Hear(Player whose, int slot)
    {
        if (whose == _boundPlayer.Now)
            Heal(whose);
    }
}
