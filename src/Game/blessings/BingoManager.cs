/// <summary>The board on which blessings are laid.</summary>
public partial class BingoManager : Singleton<BingoManager>
{
    public void Initialize(Player player) { }
    public void LoadFromRuntime(Player player) { }
}
