/// <summary>
/// Does nothing until its blessing breaks a curse. That turns it into an Oblivion blessing, which matches every tag.
/// </summary>
public class JokerBuff : BlessBuff;
