/// <summary>For cards that change how the hero's normal attack plays.</summary>
public partial class KarmaManager
{
    /// <summary>
    /// The hero has got another normal attack. Cards that had changed the old one change this one, too.
    /// </summary>
    public event Action<Player>? OnNormalAttackRebound;

    public void RefreshMergeAfterNormalAttackRebound(Player player) => OnNormalAttackRebound?.Invoke(player);
}
