using Varnolo.Board;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Parameters;

namespace Varnolo.Match.Session;

/// <summary>How the rest of the game reaches the match on the board.</summary>
public interface IBoardGameService : IService
{
    IVarnoloCoreService? VarnoloCoreService { get; }
    IStoneLandingService? StoneLandingService { get; }

    /// <summary>The speeds at which stones move in the running match.</summary>
    StoneSpeedConfig StoneSpeedConfig { get; }
}
