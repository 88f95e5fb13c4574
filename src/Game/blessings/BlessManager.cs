/// <summary>Which blessings heroes own, and which may be offered.</summary>
public partial class BlessManager : Singleton<BlessManager>
{
    public void Initialize(Player player) { }
    public void LoadFromRuntime(Player player) { }
}
