using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Carries the moves of a match between two machines.</summary>
public interface IPvPMatchService : IService
{
    /// <summary>Joins the match that the core has just started, if it is played online.</summary>
    void StartMatch();
}
