/// <summary>What a karma card does.</summary>
public partial class KarmaCardEffect
{
}
