/// <summary>
/// Takes all of its behaviour from StatBuff and adds none.
/// </summary>
public sealed class DokkaebiClubBuff : StatBuff;
